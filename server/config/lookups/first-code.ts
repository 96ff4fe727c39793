/**
 * A code that an installation starts with: the English text that people read, from which its key follows
 * ("In progress" is IN_PROGRESS), or more where that does not say it all.
 */
export type FirstCode =
  | string
  | {
      readonly text: string;
      /** Where readers compare with something else than the text in capitals. */
      readonly key?: string;
      readonly about?: string;
    };

/** The codes of each lookup type, in the order in which they are offered; forms propose the first. */
export type FirstLookups = Readonly<Record<string, readonly FirstCode[]>>;

/** Whatever can be switched off and on again. */
export const ON_OR_OFF: readonly FirstCode[] = ['Active', 'Inactive'];
