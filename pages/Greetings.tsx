// What opens by itself over the chat page.
import { OnboardingTrigger } from '~/account/onboarding/OnboardingTrigger';
import { MembersNotice } from '~/account/profile/members/MembersNotice';
import { TelegramOffer } from '~/account/telegram/TelegramOffer';
import { PromoCodeNotice } from '~/chat/screen/PromoCodeNotice';

const Greetings = () => (
  <>
    <PromoCodeNotice />
    <OnboardingTrigger />
    <MembersNotice />
    <TelegramOffer />
  </>
);

export default Greetings;
