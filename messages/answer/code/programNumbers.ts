// Numbers the Python programs of an answer. The number tells the service which program to run, so the client has to
// count as the service does: by the marks around code anywhere in the text, not by the blocks that the answer shows.

/** Matches everything that can begin or end a block of code. */
const CODE_MARK = /```([a-z\d+#-]*)|~~~|<code lang="([a-z\d+#-]*)"|<\/code>/gi;

/** Returns how many marks that can begin or end code a text contains. */
export const countCodeMarks = (text: string): number => text.match(CODE_MARK)?.length ?? 0;

/**
 * Returns the numbers of the programs that the service can run. A program is found by the number of code marks before
 * it, because this number is the same in the whole answer and in a list or a quote that was taken out of it.
 */
export function numberPrograms(answer: string): ReadonlyMap<number, number> {
  const numbers = new Map<number, number>();
  let place = 0;
  let opening: { place: number; lang: string; end: string } | undefined;
  for (const [mark, fenceLang, tagLang] of answer.matchAll(CODE_MARK)) {
    const lang = (fenceLang ?? tagLang)?.toLowerCase();
    if (opening) {
      if (mark.startsWith(opening.end)) {
        if (opening.lang === 'python') numbers.set(opening.place, numbers.size);
        opening = undefined;
      }
    } else if (lang !== undefined) opening = { place, lang, end: mark.startsWith('`') ? '```' : '</code>' };
    place += 1;
  }
  return numbers;
}
