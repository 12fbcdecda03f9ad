// Prepares texts of users and AI models, so that the browser draws them quickly, whatever they contain.
import { createElement, type ReactNode } from 'react';
import { limitStackedMarks } from './limitStackedMarks';

/** Matches up to 1000 characters, and ends where a line can break anyway, if possible. */
const RUN = /.{0,999}[\s。、，]|.{1,1000}/gsu;

/**
 * Splits a text of more than 1000 characters into short runs, which look like one text side by side. For each new line,
 * a browser starts again at the beginning of the run and searches for the line's end, so one run of many thousand
 * letters would block the page for seconds.
 */
export const splitLongText = (text: string): ReactNode =>
  text.length <= 1000
    ? text
    : text
        .match(RUN)
        ?.flatMap((run, place) => (/[\s。、，]$/.test(run) ? run : [run, createElement('wbr', { key: place })]));

/** Limits the accents on each letter and splits a long text, so that the browser draws any text quickly. */
export const limitRenderCost = (text: string): ReactNode => splitLongText(limitStackedMarks(text));
