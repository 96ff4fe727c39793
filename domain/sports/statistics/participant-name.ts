interface Named {
  readonly enterprise?: { readonly enterprise_id: number | string; readonly short_name?: string };
  readonly team: { readonly team_name: string };
  /** Of a team that the host has entered for an invited enterprise. */
  readonly invited_enterprise_name?: string;
}

/** A team as the statistics name it: a guest's team stands in brackets behind its enterprise. */
export function participantDisplayName(participant: Named, selectedEnterpriseId: number | string): string {
  const { enterprise, team, invited_enterprise_name } = participant;
  const isOther = enterprise && String(enterprise.enterprise_id) !== String(selectedEnterpriseId);
  const owner = isOther ? enterprise.short_name : invited_enterprise_name;
  return owner ? `${owner} (${team.team_name})` : team.team_name;
}
