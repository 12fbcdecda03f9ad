// The service's names for the buttons under pictures and films.
export const ANIMATE_PHOTO_BUTTON = 'animate_photo';
export const EDIT_PHOTO_BUTTON = 'edit_photo';
export const REPEAT_BUTTON = 'repeat';
