import { Suspense } from 'react';
import { type IconProps, LineIcon } from '~/foundation/ui/icons/LineIcon';
import { lazyOptional } from '~/foundation/ui/lateParts/lazyPart';

// Most users see the icons only after they have opened the menu of subjects.
const CategoryDrawing = lazyOptional(() => import('./CategoryDrawing'));

/** Shows the icon for the subject of a chat. */
export function CategoryIcon({ category, ...icon }: IconProps & { category: string }) {
  return (
    <LineIcon viewBox="0 0 24 24" stroke={1.6} color="currentColor" {...icon}>
      <Suspense>
        <CategoryDrawing category={category} />
      </Suspense>
    </LineIcon>
  );
}
