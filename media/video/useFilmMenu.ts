/*
 * Gives the menu two entries, one that opens the gallery route in place and one that clears the
 * films, and builds them again only when `t` or `navigate` changes.
 */
import { useMemo } from 'react';
import { useNavigate } from 'react-router';
import { useLanguage } from '~/foundation/shell/language';
import type { InputMenuItem } from '~/messages/chatViewProps';
import { clearFilms } from './filmStore';

export function useFilmMenu(): InputMenuItem[] {
  const { t } = useLanguage();
  const navigate = useNavigate();
  return useMemo(
    () => [
      { title: t('common:gallery'), testId: 'gallery', onClick: () => navigate('/images') },
      { title: t('chat:clear_chat'), testId: 'clear_chat', onClick: clearFilms },
    ],
    [t, navigate],
  );
}
