import { DEFAULT_LANGUAGE } from '../../../domain/admin/config/languages.ts';
import { session } from '../session/session.ts';
import type { QueryPart } from './query-text.ts';

/** For replies that hold words, such as workbooks. English needs no mention. */
export const inOwnLanguage = (): QueryPart => [
  'language',
  session.language === DEFAULT_LANGUAGE ? undefined : session.language,
];
