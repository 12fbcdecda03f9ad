import { WelcomePage } from './WelcomePage';

export default function ImagesPage() {
  return <WelcomePage page="images" />;
}
