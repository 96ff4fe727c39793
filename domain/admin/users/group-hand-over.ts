export interface OrganizedGroup {
  _id: number;
  ID: number;
  NAME: string;
}

/** Somebody who can take a group over. */
export interface Successor {
  ID: number;
  NAME: string;
  user_profile_id: number;
  f_name: string;
  l_name: string;
}

/** One entry of `dependent_groups`: who organizes a group once its organizer is inactivated. */
export interface HandedGroup {
  group: OrganizedGroup;
  organizer: Successor;
  /** The profile that is inactivated. */
  organizer_id: number;
}
