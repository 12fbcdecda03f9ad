// The run-code canvas: a panel that shows the page which an answer's code draws.
import { create } from 'zustand';

const canvasStore = create(() => ({ isCanvasOpen: false, canvasHtmlContent: '' }));

const handleRunCode = (html: string) => canvasStore.setState({ isCanvasOpen: true, canvasHtmlContent: html });
export const closeCanvas = () => canvasStore.setState({ isCanvasOpen: false, canvasHtmlContent: '' });

export const useCanvas = () => ({ ...canvasStore(), handleRunCode, handleCloseCanvas: closeCanvas });
