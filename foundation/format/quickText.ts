// A text that others have written, as the browser gets it: it is drawn quickly, whatever stands in it.
import { withoutTowers } from './withoutTowers';

/**
 * A browser begins each line anew from where its run of text begins, so one run of many thousand letters would hold the
 * page for seconds. Side by side these look like one text.
 */
export const inRuns = (text: string): string | string[] =>
  text.length <= 1000 ? text : (text.match(/.{1,1000}/gsu) ?? []);

export const quickText = (text: string): string | string[] => inRuns(withoutTowers(text));
