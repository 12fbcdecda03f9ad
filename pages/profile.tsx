import { WelcomePage } from './WelcomePage';

export default function ProfilePage() {
  return <WelcomePage page="profile" />;
}
