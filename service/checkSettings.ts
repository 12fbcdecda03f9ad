// Runs before anything is built: whoever set a port or a service wrongly hears of it at once.
import { createServer } from 'node:net';
import { explainNotListening, readPlace, readServiceUrl, stopWith } from './settings';

try {
  readServiceUrl(process.env);
  const place = readPlace(process.env);
  const server = createServer().on('error', (error) => stopWith(explainNotListening(error, place)));
  server.listen(place.port, place.hostname, () => server.close());
} catch (failure) {
  stopWith((failure as Error).message);
}
