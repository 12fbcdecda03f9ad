// The state of the canvas: a panel that runs the HTML code of an answer.
import { create } from 'zustand';

const canvasStore = create(() => ({ isCanvasOpen: false, canvasHtmlContent: '', canvasRunCount: 0 }));

const handleRunCode = (html: string) =>
  canvasStore.setState(({ canvasRunCount }) => ({
    isCanvasOpen: true,
    canvasHtmlContent: html,
    canvasRunCount: canvasRunCount + 1,
  }));
/** Closes the panel that runs the HTML code of an answer. */
export const closeCanvas = () => canvasStore.setState({ isCanvasOpen: false, canvasHtmlContent: '' });

/** Returns the panel's state, and the functions that open and close it. */
export const useCanvas = () => ({ ...canvasStore(), handleRunCode, handleCloseCanvas: closeCanvas });
