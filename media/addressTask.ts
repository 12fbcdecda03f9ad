// Whether an address asks the chat page to do something with a picture. Few do: what does it loads only then.

/** Each goes with the task. */
export const TASK_KEYS = ['url', 'button_type', 'button_id', 'image_url', 'prompt'];

export function hasAddressTask(search: string): boolean {
  const query = new URLSearchParams(search);
  return TASK_KEYS.some((key) => query.has(key));
}
