/*
 * Asks the server for the spotlight screens of one facility as ready options. Without a facility
 * name, or where the router has no "/screens" area, it returns an empty list and sends no request.
 */
import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { hasArea } from '../../core/navigation/area-route.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { queryText } from '../../core/rest/query-text.ts';
import type { Options } from '../../framework/forms/form-field.ts';

/** The spotlight screens of a facility, to which its entries can lead. */
export async function screenTargets(enterpriseId: number, facilityName: string | undefined): Promise<Options> {
  if (!facilityName || !hasArea(inject(Router).config, '/screens')) return [];
  const query = queryText([
    ['type', 'drop'],
    ['enterprise.enterprise_id', enterpriseId],
    ['facility.facility_name', facilityName],
  ]);
  return inject(AuthService).getApiCallAsync<Options>(`api/v1/facilityspotlights?${query}`, true);
}
