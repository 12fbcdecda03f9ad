/**
 * Draws a ring, with a dot inside when active. Screen readers don't see it, so the choice must be
 * announced elsewhere.
 */
interface RadioCircleProps {
  isActive: boolean;
  selectedColor: string;
  defaultColor: string;
}

/** Draws a radio button. The element around it handles the clicks. */
export function RadioCircle({ isActive, selectedColor, defaultColor }: RadioCircleProps) {
  // Radius 9 plus half the stroke of 2 makes 10, so the ring just fits.
  return (
    <svg aria-hidden="true" width="20" height="20" viewBox="0 0 20 20" style={{ flexShrink: 0 }}>
      <circle
        cx="10"
        cy="10"
        r="9"
        fill="none"
        strokeWidth="2"
        style={{ stroke: isActive ? selectedColor : defaultColor }}
      />
      {isActive && <circle cx="10" cy="10" r="6" style={{ fill: selectedColor }} />}
    </svg>
  );
}
