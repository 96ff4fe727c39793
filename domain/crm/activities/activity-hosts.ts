interface HostPage {
  readonly module: { readonly page_name: string; readonly underlying_tables?: readonly { readonly name: string }[] };
  readonly module_settings?: Readonly<Record<string, unknown>>;
}

export const takesActivities = (page: Pick<HostPage, 'module_settings'>): boolean =>
  page.module_settings?.['is_activity_enabled'] === true;

const tableOf = (page: HostPage | undefined) => page?.module.underlying_tables?.[0]?.name;

/**
 * The page under which the records of a page keep their activities, if they take any. A list below another record, such
 * as a project's tasks, shows the records of a main list, and shares their activities.
 */
export function activityHost(pages: readonly HostPage[], pageName: string, isBelowRecord: boolean): string | undefined {
  const own = pages.find(({ module }) => module.page_name === pageName);
  if (!own) return undefined;
  const main = isBelowRecord && pages.find((page) => takesActivities(page) && tableOf(page) === tableOf(own));
  return main ? main.module.page_name : takesActivities(own) ? pageName : undefined;
}

/** Where the activities of one record of that page are listed. */
export const activitiesPath = (pageName: string, id: number | string): string =>
  `/activities/of/${pageName.toLowerCase()}/${id}`;
