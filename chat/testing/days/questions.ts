// The questions of a day. Each has a name of its own, and whatever is sent under it is the same question again.
import type { Photo } from '~/attachments/keptFiles';
import type { ServerMessage } from '../../types';

/** Some are in the same words as others: what tells them apart is seen by nobody, the page included. */
export const writeLookalikeQuestion = (name: string): string => `Go${' '.repeat(Number(name.slice(1)))}on`;

export const namesInText = (text: string): string[] =>
  [...text.matchAll(/\b([QPD]\d+)\b|\bGo( +)on\b/g)].map(([, name, spaces]) => name ?? `Q${spaces?.length}`);

export const namesInStoredMessage = ({ text, files }: Pick<ServerMessage, 'text' | 'files'>): string[] =>
  // A document may be named by its words, too.
  [...new Set(namesInText([text, ...(files ?? []).map(({ name }) => name)].join(' ')))];

export const namesInFiles = (files: readonly Pick<Photo, 'name'>[]): string[] =>
  namesInText(files.map(({ name }) => name).join(' '));

export const isForSeveralModels = (text: string): boolean => text.includes('each of you');
