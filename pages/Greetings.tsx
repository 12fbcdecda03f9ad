// Some of the dialogs that open by themselves on the chat page.
import { OnboardingTrigger } from '~/account/onboarding/OnboardingTrigger';
import { MembersNotice } from '~/account/profile/members/MembersNotice';
import { TelegramOffer } from '~/account/telegram/TelegramOffer';

const Greetings = () => (
  <>
    <OnboardingTrigger />
    <MembersNotice />
    <TelegramOffer />
  </>
);

export default Greetings;
