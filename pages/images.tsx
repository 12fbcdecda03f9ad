/*
 * Renders the gallery screen inside the shared page layout and `UserProvider`, with the layout
 * forced to the full width.
 */
import { useLanguage } from '~/foundation/shell/language';
import { UserProvider } from '~/foundation/shell/UserProvider';
import { PageHead } from '~/foundation/ui/PageHead';
import { PageLayout } from '~/frame/layout/PageLayout';
import { GalleryScreen } from '~/media/gallery/GalleryScreen';

/** The page with the gallery of the user's pictures and films. */
export default function ImagesPage() {
  // Runs above `UserProvider`, so the head texts can't use anything that the provider supplies.
  const { t } = useLanguage();
  return (
    <UserProvider>
      <PageHead title={t('head:images_title')} description={t('head:images_description')} />
      <PageLayout forceWidth="100%">
        <GalleryScreen />
      </PageLayout>
    </UserProvider>
  );
}
