// Files that are dragged over the page. Chats of the list are dragged too: those are none of this module's business.
import { type DragEvent, useEffect, useState } from 'react';
import { copyFilesToMemory } from '~/foundation/ui/chosenFiles';

const DROP_ZONE_WEB = 'dndWeb';

const hasFiles = ({ dataTransfer }: { dataTransfer: DataTransfer | null }) =>
  dataTransfer?.types.includes('Files') ?? false;

/** A file that misses its place would otherwise open in place of the page, and with it would go what was typed. */
function preventFileOpening(event: globalThis.DragEvent) {
  if (hasFiles(event)) event.preventDefault();
}

/** Without `onDrop` no file can be taken, and none is invited. */
export function useFileDrag(onDrop?: (files: File[]) => void) {
  const [isDragActive, setIsDragActive] = useState(false);

  useEffect(() => {
    const end = () => setIsDragActive(false);
    document.addEventListener('dragover', preventFileOpening);
    document.addEventListener('drop', preventFileOpening);
    document.addEventListener('mouseup', end);
    document.addEventListener('dragend', end);
    return () => {
      document.removeEventListener('dragover', preventFileOpening);
      document.removeEventListener('drop', preventFileOpening);
      document.removeEventListener('mouseup', end);
      document.removeEventListener('dragend', end);
    };
  }, []);

  const dropZone = {
    'data-id': DROP_ZONE_WEB,
    onDragEnter: (event: DragEvent) => {
      if (hasFiles(event)) setIsDragActive(true);
    },
    onDragLeave: (event: DragEvent) => {
      if (!event.currentTarget.contains(event.relatedTarget as Node | null)) setIsDragActive(false);
    },
    onDrop: (event: DragEvent) => {
      if (!hasFiles(event)) return;
      event.preventDefault();
      event.stopPropagation();
      setIsDragActive(false);
      if (onDrop) void copyFilesToMemory([...event.dataTransfer.files]).then(onDrop);
    },
  };

  return { isDragActive: isDragActive && onDrop !== undefined, dropZone };
}
