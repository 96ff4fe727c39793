export const PASSWORD_LENGTH = { least: 5, most: 15 } as const;

export const hasPasswordLength = (password: string) =>
  password.length >= PASSWORD_LENGTH.least && password.length <= PASSWORD_LENGTH.most;
