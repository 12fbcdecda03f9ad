import { appConfig } from '~/foundation/config/appConfig';

const APP_ICON = '/android-chrome-192x192.png';

interface PageHeadProps {
  title: string;
  description: string;
  /** The title in previews of a link to this page, if it differs from `title`. */
  previewTitle?: string;
}

/** Sets a page's title and description, for the browser and for previews of links to the page. */
export const PageHead = ({ title, description, previewTitle = title }: PageHeadProps) => (
  <>
    <title>{title}</title>
    <meta name="description" content={description} />
    <meta property="og:title" content={previewTitle} />
    <meta property="og:description" content={description} />
    <meta property="og:image" content={appConfig.SITE_URL + APP_ICON} />
  </>
);
