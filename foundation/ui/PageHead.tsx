import { appConfig } from '~/foundation/config/appConfig';

const APP_ICON = '/android-chrome-192x192.png';

/** A page's title and description, for the browser and for whoever previews its link. */
export const PageHead = ({ title, description }: { title: string; description: string }) => (
  <>
    <title>{title}</title>
    <meta name="description" content={description} />
    <meta property="og:title" content={title} />
    <meta property="og:description" content={description} />
    <meta property="og:image" content={appConfig.SITE_URL + APP_ICON} />
  </>
);
