import type { GeneralConfigOptions } from '../../admin/config/general-settings.ts';

export interface GroupLimits {
  readonly maxGroupMembers: number;
  readonly coordinatorCount: number;
  /** The most participants of a group call. */
  readonly maxLimit: number;
  readonly voiceCallEnabled: boolean;
}

/** A limit of 0 counts as not set. */
export const groupLimits = (options: Partial<GeneralConfigOptions> = {}): GroupLimits => ({
  maxGroupMembers: Number(options.max_group_members) || 20,
  coordinatorCount: Number(options.groupsCoordinators) || 5,
  maxLimit: Number(options.groupsParticipants) || 4,
  voiceCallEnabled: Number(options.voice_calling) === 1,
});

export const isFull = (
  { is_everyone, count_active_members = 0 }: { is_everyone?: boolean; count_active_members?: number },
  { maxGroupMembers }: Pick<GroupLimits, 'maxGroupMembers'>,
) => !is_everyone && count_active_members >= maxGroupMembers;
