/** The error message differs between browsers. */
export const isMissingCode = (error: unknown) =>
  error instanceof TypeError && /import\w* (a )?module/i.test(error.message);
