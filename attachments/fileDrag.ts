// Handles files that the user drags over the page. Other code handles dragged chats.
import { type DragEvent, useEffect, useState } from 'react';
import { copyFilesToMemory } from '~/foundation/ui/chosenFiles';

const DROP_ZONE_WEB = 'dndWeb';

const hasFiles = ({ dataTransfer }: { dataTransfer: DataTransfer | null }) =>
  dataTransfer?.types.includes('Files') ?? false;

/** The element or text of this page that the user drags. If it is removed during the drag, it gets no 'dragend'. */
let draggedNode: Node | null = null;

/** Browsers offer each dragged picture as a file, even the logo of this page, when a press on it slips. */
const hasFilesFromOutside = (event: DragEvent) => hasFiles(event) && !draggedNode?.isConnected;

/**
 * Keeps the browser from opening a file that is dropped beside the drop area. The file would replace the page, and the
 * user would lose what they have typed.
 */
function preventFileOpening(event: globalThis.DragEvent) {
  if (hasFiles(event)) event.preventDefault();
}

/**
 * Returns `dropZone`, the props of the element that takes dragged files, and `isDragActive`, which is true while the
 * user drags files over this element. Without `onDrop`, the element takes no files, and `isDragActive` stays false.
 * `onDrop` is called at once, and gets a promise, because loading the files can take long.
 */
export function useFileDrag(onDrop?: (files: Promise<File[]>) => unknown) {
  const [isDragActive, setIsDragActive] = useState(false);

  useEffect(() => {
    const start = ({ target }: Event) => {
      draggedNode = target as Node;
    };
    const end = () => {
      draggedNode = null;
      setIsDragActive(false);
    };
    document.addEventListener('dragstart', start);
    document.addEventListener('dragover', preventFileOpening);
    document.addEventListener('drop', preventFileOpening);
    document.addEventListener('mouseup', end);
    document.addEventListener('dragend', end);
    return () => {
      document.removeEventListener('dragstart', start);
      document.removeEventListener('dragover', preventFileOpening);
      document.removeEventListener('drop', preventFileOpening);
      document.removeEventListener('mouseup', end);
      document.removeEventListener('dragend', end);
    };
  }, []);

  const dropZone = {
    'data-id': DROP_ZONE_WEB,
    onDragEnter: (event: DragEvent) => {
      if (hasFilesFromOutside(event)) setIsDragActive(true);
    },
    onDragLeave: (event: DragEvent) => {
      if (!event.currentTarget.contains(event.relatedTarget as Node | null)) setIsDragActive(false);
    },
    onDrop: (event: DragEvent) => {
      if (!hasFilesFromOutside(event)) return;
      event.preventDefault();
      event.stopPropagation();
      setIsDragActive(false);
      onDrop?.(copyFilesToMemory([...event.dataTransfer.files]));
    },
  };

  return { isDragActive: isDragActive && onDrop !== undefined, dropZone };
}
