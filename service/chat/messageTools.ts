// The routes that run the programs in an answer, and that read an answer aloud.
import { Hono } from 'hono';
import { z } from 'zod';
import { requireSession } from '../account/sessions';
import { runPython, UnsupportedPythonError } from '../answer/simplePython';
import { ServiceFailure } from '../failure';
import { languageOf } from '../language';
import { readBody } from '../request';
import type { ServiceEnv, ServiceState } from '../state';
import { createSpeechLikeSound, toWav } from '../voice/speechLikeSound';
import { findMessage } from './chatBook';

const CANNOT_RUN = {
  en: 'The local service has no Python. It only runs programs made of values, arithmetic and print().',
  ru: 'В локальном сервисе нет Python. Он выполняет только программы из значений, арифметики и print().',
};

/** Matches code between "```", with an optional file name after the language, and code between tags. */
const CODE = /```([a-z\d+#-]*)(?::\S*)?([\s\S]*?)```|<code lang="([a-z\d+#-]*)">([\s\S]*?)<\/code>/gi;

const programsOf = (text: string): string[] =>
  [...text.matchAll(CODE)]
    .filter(([, fenceLang, , tagLang]) => (fenceLang ?? tagLang)?.toLowerCase() === 'python')
    .map(([, , fenced, , tagged]) => (fenced ?? tagged ?? '').trimStart());

/** Returns the routes that run the code in an answer, and that read an answer aloud. */
export function messageToolRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  const routes = new Hono<ServiceEnv>();

  routes.post('/message/run-code', signedIn, async (c) => {
    const { messageId, blockIndex } = await readBody(
      c,
      z.object({ messageId: z.number(), blockIndex: z.number().int().min(0) }),
    );
    const program = programsOf(findMessage(c.var.account.chatBook, messageId).text)[blockIndex];
    if (program === undefined) throw new ServiceFailure(404, 'unknown_code');
    try {
      return c.json(runPython(program));
    } catch (error) {
      if (!(error instanceof UnsupportedPythonError)) throw error;
      return c.json({ stdout: '', stderr: CANNOT_RUN[languageOf(c) === 'ru' ? 'ru' : 'en'] });
    }
  });

  routes.post('/speech', signedIn, async (c) => {
    const { messageId } = await readBody(c, z.object({ messageId: z.number() }));
    const { text } = findMessage(c.var.account.chatBook, messageId);
    return c.body(toWav(createSpeechLikeSound(text)), 200, { 'Content-Type': 'audio/wav' });
  });

  return routes;
}
