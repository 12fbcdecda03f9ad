/*
 * Links to the chat from the result dialogs; React Router handles the click, so the page does not
 * reload.
 */
import { Link } from 'react-router';
import { CHAT_ROUTE } from '~/foundation/config/appConstants';
import { useLanguage } from '~/foundation/shell/language';
import { BrandButton } from '~/foundation/ui/controls/buttonPresets';

export function ReturnToChatButton() {
  const { t } = useLanguage();
  return (
    <BrandButton component={Link} to={CHAT_ROUTE}>
      {t('common:return_to_chat')}
    </BrandButton>
  );
}
