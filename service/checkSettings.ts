// Runs before anything is built: whoever set a port or a service wrongly hears of it at once.
import { createServer } from 'node:net';
import { exitWithError, explainListenError, readListenAddress, readServiceUrl } from './settings';

try {
  readServiceUrl(process.env);
  const place = readListenAddress(process.env);
  const server = createServer().on('error', (error) => exitWithError(explainListenError(error, place)));
  server.listen(place.port, place.hostname, () => server.close());
} catch (failure) {
  exitWithError((failure as Error).message);
}
