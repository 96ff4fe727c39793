import { date, datetime, flag, number, text } from '../../records/fields.ts';
import type { TenantRecord } from '../../records/references.ts';
import { type WorkResourceRef, workResourceRef } from '../workforce/work-resource.ts';

export interface ElementRef {
  element_id: number;
  element_num: string;
  element_name: string;
}

export interface AssignedResource extends WorkResourceRef {
  assigned_date?: string;
  is_enabled: boolean;
}

/** What appraisal templates and skill templates share. */
export interface Template<Resource extends AssignedResource = AssignedResource> extends TenantRecord {
  template_num: string;
  template_name: string;
  applicable_year: number;
  effective_start_date: string;
  effective_end_date: string;
  description?: string;
  assigned_resources: Resource[];
}

export const templateSpecs = {
  template_num: text({ required: true, max: 30 }),
  template_name: text({ required: true, max: 200 }),
  applicable_year: number({ required: true }),
  effective_start_date: date({ required: true }),
  effective_end_date: date({ required: true }),
  description: text({ max: 1000 }),
  is_enabled: flag(true),
};

export const assignedResourceSpecs = {
  work_resource_id: workResourceRef({ flat: true, required: true }),
  assigned_date: datetime(),
  is_enabled: flag(true),
};

export const sequenceSpec = number({ required: true, min: 1, max: 9999 });

/** The ids of those who get a sheet that can be filled in. */
export const activeResourcesOf = ({ is_enabled, assigned_resources }: Template): number[] =>
  assigned_resources.filter((line) => is_enabled && line.is_enabled).map((line) => line.work_resource_id);
