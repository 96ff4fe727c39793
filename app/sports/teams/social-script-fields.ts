/** The entry of a `social_medias` field: a tab with a script for each medium, and on views what they embed. */
export const socialScripts = ({ lowerCase }: { lowerCase: boolean }) =>
  ({
    label: 'SPORT_PAGES.SOCIAL_MEDIA',
    control: () =>
      import('../../framework/social-scripts/social-scripts-field.component.ts').then(
        (file) => file.SocialScriptsFieldComponent,
      ),
    inputs: { lowerCase },
    readsItself: true,
    wide: true,
    in: ['edit', 'view'],
  }) as const;
