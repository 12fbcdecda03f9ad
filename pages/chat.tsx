import { WelcomePage } from './WelcomePage';

export default function ChatPage() {
  return <WelcomePage page="chat" />;
}
