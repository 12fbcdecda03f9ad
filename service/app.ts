// The stand-in service: it keeps accounts in memory and answers as the real one does.
import { Hono } from 'hono';
import { accountRoutes } from './accounts';
import { assistantRoutes } from './assistants';
import { businessRoutes } from './business';
import { chatRoutes } from './chats';
import { controlInterface } from './control';
import { createDemoAccounts } from './demo';
import { documentRoutes } from './documents';
import { answerFailure, ServiceFailure } from './failure';
import { fileRoutes } from './files';
import { filmRoutes } from './films';
import { folderRoutes } from './folders';
import { galleryRoutes } from './gallery';
import { iconRoutes } from './icons';
import { imageRoutes } from './images';
import { integrationRoutes } from './integrations';
import { messageRoutes } from './messages';
import { messageToolRoutes } from './messageTools';
import { modelRoutes } from './models';
import { feedRoutes, newsRoutes } from './news';
import { onboardingRoutes } from './onboarding';
import { paymentRoutes } from './payments';
import { pictureRoutes } from './pictures';
import { promoChatRoutes } from './promoChat';
import { promptRoutes } from './prompts';
import { requestRoutes } from './requests';
import { showcaseRoutes } from './showcase';
import { socialSignInRoutes } from './socialSignIn';
import { createState, type ServiceEnv, type ServiceOptions, type ServiceState } from './state';
import { telegramLinkRoutes } from './telegramLink';
import { updateRoutes } from './updates';
import { userRoutes } from './user';
import { videoRoutes } from './video';
import { voiceRoutes } from './voice';

const DEFAULTS: ServiceOptions = {
  confirmationCode: '123456',
  demoPassword: 'tavrin-demo',
  control: false,
  deliverLetter: (text) => console.log(`✉ ${text}`),
};

/** One entry for each area; a new area adds its own. */
function areasOf(state: ServiceState): Hono<ServiceEnv>[] {
  return [
    accountRoutes(state),
    socialSignInRoutes(state),
    userRoutes(state),
    telegramLinkRoutes(state),
    businessRoutes(state),
    requestRoutes(state),
    onboardingRoutes(state),
    integrationRoutes(state),
    paymentRoutes(state),
    fileRoutes(state),
    pictureRoutes(state),
    galleryRoutes(state),
    imageRoutes(state),
    chatRoutes(state),
    messageRoutes(state),
    messageToolRoutes(state),
    voiceRoutes(state),
    folderRoutes(state),
    promptRoutes(state),
    assistantRoutes(state),
    promoChatRoutes(state),
    modelRoutes(),
    iconRoutes(),
    showcaseRoutes(),
    filmRoutes(),
    videoRoutes(state),
    newsRoutes(),
    updateRoutes(),
  ];
}

export function createService(options: Partial<ServiceOptions> = {}): Hono<ServiceEnv> {
  const state = createState({ ...DEFAULTS, ...options });
  const isReady = createDemoAccounts(state);
  const app = new Hono<ServiceEnv>();

  app.use(async (_, next) => {
    await isReady;
    await next();
  });

  if (state.options.control) {
    const control = controlInterface(state);
    app.route('/control', control.routes);
    app.use(control.steer);
  }
  for (const area of areasOf(state)) app.route('/api', area);
  app.route('/', feedRoutes());
  app.route('/', documentRoutes());

  app.notFound((c) => answerFailure(c, new ServiceFailure(404, 'not_found')));
  app.onError((error, c) => {
    if (error instanceof ServiceFailure) return answerFailure(c, error);
    console.error(error);
    return answerFailure(c, new ServiceFailure(500, 'internal'));
  });
  return app;
}
