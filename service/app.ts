// The demo service. It behaves like the real service, but keeps all data in memory.
import { Hono } from 'hono';
import { accountRoutes } from './account/accounts';
import { businessRoutes } from './account/business';
import { integrationRoutes } from './account/integrations';
import { onboardingRoutes } from './account/onboarding';
import { socialSignInRoutes } from './account/socialSignIn';
import { telegramLinkRoutes } from './account/telegramLink';
import { userRoutes } from './account/user';
import { assistantRoutes } from './chat/assistants';
import { chatRoutes } from './chat/chats';
import { folderRoutes } from './chat/folders';
import { messageRoutes } from './chat/messages';
import { messageToolRoutes } from './chat/messageTools';
import { promoChatRoutes } from './chat/promoChat';
import { promptRoutes } from './chat/prompts';
import { createTestControl } from './control';
import { createDemoAccounts } from './demo/demo';
import { createFailureResponse, ServiceFailure } from './failure';
import { fileRoutes } from './media/files';
import { filmRoutes } from './media/films';
import { galleryRoutes } from './media/gallery';
import { imageRoutes } from './media/images';
import { pictureRoutes } from './media/pictures';
import { videoRoutes } from './media/video';
import { iconRoutes } from './model/icons';
import { modelRoutes } from './model/models';
import { showcaseRoutes } from './model/showcase';
import { paymentRoutes } from './payment/payments';
import { requestUsageRoutes } from './payment/requests';
import { documentRoutes } from './site/documents';
import { feedRoutes, newsRoutes } from './site/news';
import { appUpdateRoutes } from './site/updates';
import { createState, type ServiceEnv, type ServiceOptions, type ServiceState } from './state';
import { voiceRoutes } from './voice/voice';

/**
 * Used for options that the caller leaves out. An option passed as undefined still replaces its
 * default, because the caller's options are spread last.
 */
const DEFAULTS: ServiceOptions = {
  confirmationCode: '123456',
  demoPassword: 'tavrin-demo',
  control: false,
  deliverEmail: (text) => console.log(`✉ ${text}`),
};

/** The routes of each area of the service. Add new areas here. */
function areasOf(state: ServiceState): Hono<ServiceEnv>[] {
  // Hono tries routes in the order of their registration, so if two areas match the same request,
  // the earlier one gets it first.
  return [
    accountRoutes(state),
    socialSignInRoutes(state),
    userRoutes(state),
    telegramLinkRoutes(state),
    businessRoutes(state),
    requestUsageRoutes(state),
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
    showcaseRoutes(state),
    filmRoutes(),
    videoRoutes(state),
    newsRoutes(),
    appUpdateRoutes(),
  ];
}

/** Creates the demo service: a Hono app with all its routes and the demo accounts. */
export function createService(options: Partial<ServiceOptions> = {}): Hono<ServiceEnv> {
  const state = createState({ ...DEFAULTS, ...options });
  // Not awaited, because this function returns the app at once. The work starts here, and the
  // first middleware waits for it.
  const isReady = createDemoAccounts(state);
  const app = new Hono<ServiceEnv>();

  // Must be registered before the routes, since Hono runs handlers in that order. Otherwise an
  // early request could find the demo accounts unfinished.
  app.use(async (_, next) => {
    await isReady;
    await next();
  });

  // The control routes come before `applyRules`, so requests that they answer don't reach the
  // rules. The rules come before the areas below, so that they run ahead of the normal routes.
  // Without the option, neither is registered.
  if (state.options.control) {
    const control = createTestControl(state);
    app.route('/control', control.routes);
    app.use(control.applyRules);
  }
  // The areas give their paths without the prefix: `/assistant/file` is served as
  // `/api/assistant/file`.
  for (const area of areasOf(state)) app.route('/api', area);
  app.route('/', feedRoutes());
  app.route('/', documentRoutes());

  app.notFound((c) => createFailureResponse(c, new ServiceFailure(404, 'not_found')));
  // Lets code deep inside a handler refuse a request by throwing a `ServiceFailure`, which becomes
  // the response. Other errors are logged, and the client only gets a general 500 without their
  // details.
  app.onError((error, c) => {
    if (error instanceof ServiceFailure) return createFailureResponse(c, error);
    console.error(error);
    return createFailureResponse(c, new ServiceFailure(500, 'internal'));
  });
  return app;
}
