// The questions of a simulated day. Each question contains a name of its own, such as Q7, by which the tests find it.
// If the same name is sent twice, it is the same question.
import type { Photo } from '~/attachments/keptFiles';
import type { ServerMessage } from '../../types';

/**
 * Returns a question that looks like others. Only the number of spaces differs, which neither the user nor the page
 * notices. The tests read the question's name from this number.
 */
export const writeLookalikeQuestion = (name: string): string => `Go${' '.repeat(Number(name.slice(1)))}on`;

export const namesInText = (text: string): string[] =>
  [...text.matchAll(/\b([QPD]\d+)\b|\bGo( +)on\b/g)].map(([, name, spaces]) => name ?? `Q${spaces?.length}`);

export const namesInStoredMessage = ({ text, files }: Pick<ServerMessage, 'text' | 'files'>): string[] =>
  // Removes duplicates, because the name of an attached document may also be in the message's text.
  [...new Set(namesInText([text, ...(files ?? []).map(({ name }) => name)].join(' ')))];

export const namesInFiles = (files: readonly Pick<Photo, 'name'>[]): string[] =>
  namesInText(files.map(({ name }) => name).join(' '));

export const isForSeveralModels = (text: string): boolean => text.includes('each of you');
