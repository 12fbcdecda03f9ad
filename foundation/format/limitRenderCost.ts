// A text that others have written, as the browser gets it: it is drawn quickly, whatever stands in it.
import { createElement, type ReactNode } from 'react';
import { limitStackedMarks } from './limitStackedMarks';

/** Ends where a line may end anyway, if it can. */
const RUN = /.{0,999}[\s。、，]|.{1,1000}/gsu;

/**
 * A browser begins each line anew from where its run of text begins, and looks for the line's end through all that has
 * none, so one run of many thousand letters would hold the page for seconds. Side by side these look like one text.
 */
export const splitLongText = (text: string): ReactNode =>
  text.length <= 1000
    ? text
    : text
        .match(RUN)
        ?.flatMap((run, place) => (/[\s。、，]$/.test(run) ? run : [run, createElement('wbr', { key: place })]));

export const limitRenderCost = (text: string): ReactNode => splitLongText(limitStackedMarks(text));
