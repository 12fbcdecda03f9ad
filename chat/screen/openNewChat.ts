import { NEW_CHAT_ID } from '~/foundation/config/appConstants';
import { openChat } from '../chatAddress';

export const openNewChat = (): void => openChat({ chatId: NEW_CHAT_ID });
