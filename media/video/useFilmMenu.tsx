/*
 * Builds a menu whose length depends on the screen width. A wide screen gets only the gallery and
 * the clearing of the conversation; a narrower one also gets the choice of model, the way to
 * pictures, a new chat and the news. The caller supplies the model's name and what happens on
 * choosing, while the icon's model comes from `filmStore`.
 */
import { useMediaQuery } from '@mantine/hooks';
import { useMemo } from 'react';
import { useNavigate } from 'react-router';
import { openChat } from '~/chat/chatAddress';
import { openNewChat } from '~/chat/openNewChat';
import { WIDE_SCREEN } from '~/chat/screen/useComposer';
import { IMAGE_CHAT_ID } from '~/foundation/config/appConstants';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { trackGtagEvent } from '~/foundation/shell/analytics/analytics';
import { useAppType } from '~/foundation/shell/appType';
import { useLanguage } from '~/foundation/shell/language';
import { useLayout } from '~/frame/layout/layoutContext';
import type { InputMenuItem } from '~/messages/chatViewProps';
import { ModelIcon } from '~/models/ModelIcon';
import { clearFilmConversation, filmStore } from './filmStore';
import { nextFilmModel } from './orderFilm';

/** The address of the gallery page, which contains pictures and films. */
export const GALLERY_ROUTE = '/images';

/**
 * Returns a function that opens the gallery. In a browser it opens a new browser tab, so that the conversation stays
 * open. Applications have no browser tabs.
 */
function useOpenGallery(): () => void {
  const navigate = useNavigate();
  const { appType } = useAppType();
  const hasTabs = appType !== 'webapp' && !isNativePlatform();
  // With `noopener`, the gallery page gets no `window.opener` through which it could reach the
  // conversation's page.
  return () => (hasTabs ? window.open(GALLERY_ROUTE, '_blank', 'noopener') : navigate(GALLERY_ROUTE));
}

/** Returns the items of the menu in the video tab's composer. */
export function useFilmMenu(modelName: string, onChooseModel: () => void): InputMenuItem[] {
  const { t } = useLanguage();
  const { openNews } = useLayout();
  const openGallery = useOpenGallery();
  const isWide = useMediaQuery(WIDE_SCREEN);
  // `nextFilmModel` ignores the state that the store passes to it and reads the stores itself. As
  // a selector it runs again when `filmStore` changes, so a newly chosen model changes the icon.
  const model = filmStore(nextFilmModel);

  return useMemo(() => {
    const showNews = () => {
      openNews.onOpen();
      trackGtagEvent('click', 'chat_blog', 'show_news_blogs_mobile', 1);
    };
    const openPictures = () => openChat({ chatId: IMAGE_CHAT_ID });
    const items: InputMenuItem[] = [
      { title: t('common:gallery'), testId: 'gallery', onClick: openGallery },
      { title: t('chat:clear_chat'), testId: 'clear_chat', onClick: clearFilmConversation },
    ];
    // Any result but true, such as before the query has been evaluated, gives the longer menu.
    if (isWide) return items;
    return [
      ...items,
      {
        title: modelName,
        icon: <ModelIcon model={model} size={20} />,
        testId: 'model_select',
        onClick: onChooseModel,
      },
      { title: `🖼️ ${t('common:create_a_images')}`, testId: 'create_images', onClick: openPictures },
      { title: t('chat:new_chat'), testId: 'chat:new_chat', onClick: () => openNewChat() },
      { title: t('chat:news'), testId: 'news', onClick: showNews },
    ];
  }, [t, isWide, model, modelName, onChooseModel, openGallery, openNews]);
}
