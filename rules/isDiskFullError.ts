/** Whether an error, or its text, says that the disk is full. */
export const isDiskFullError = (error: unknown): boolean => /ENOSPC|EDQUOT|disk is full/.test(String(error));
