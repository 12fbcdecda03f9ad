// Runs the service inside Vite's development server, so that it has the same origin as the pages.
import { getRequestListener } from '@hono/node-server';
import type { Plugin } from 'vite';

/** Returns the Vite plugin that runs the service inside the development server. */
export function serviceDevPlugin(): Plugin {
  return {
    name: 'tavrin-service',
    apply: 'serve',
    async configureServer(server) {
      // The router's plugin also starts a Vite server for its own use. That server has no port and needs no service.
      if (!server.httpServer) return;
      // Loaded by Vite, because an import would make the whole service a part of Vite's configuration.
      const module = await server.ssrLoadModule('/service/openService.ts');
      const { openService, SERVICE_PATH } = module as typeof import('../openService');
      const service = openService(process.env);
      const listener = getRequestListener(service.app.fetch, { overrideGlobalObjects: false });
      server.middlewares.use((request, response, next) => {
        const [path = ''] = request.url?.split('?') ?? [];
        if (SERVICE_PATH.test(path)) void listener(request, response);
        else next();
      });
      server.httpServer.once('listening', () => server.config.logger.info(`\n${service.notice}\n`));
    },
  };
}
