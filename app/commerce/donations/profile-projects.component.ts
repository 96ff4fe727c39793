/*
 * Shows one person's projects inside their profile. It mounts the shared declaration of donation
 * projects with a simpler list and narrows that list by the person's id.
 */
import { Component, computed, input } from '@angular/core';
import type { ProfileListData } from '../../core/users/profile-lists.ts';
import { mount } from '../../framework/kinds/mount.ts';
import { RecordListComponent } from '../../framework/lists/record-list.component.ts';
import { donateProjects } from './donate-projects.ts';

const { base, paths } = donateProjects;
/**
 * Drops the tabs, tiles and tracking of the full list, which belong to a page of its own.
 */
const plainList = mount(donateProjects, { base, paths, list: { tabs: [], tiles: false, track: undefined } });

/** The projects that a person organizes or coordinates, as a section of their profile. */
@Component({
  selector: 'app-projectlist',
  imports: [RecordListComponent],
  template: `<app-record-list [kind]="projects" [query]="query()" [toolbar]="false" />`,
})
export class ProjectListComponent {
  readonly data = input.required<ProfileListData>();
  protected readonly projects = plainList;
  /**
   * Recomputed when the profile changes, so the list then asks for the other person's projects.
   */
  protected readonly query = computed(() => [['myProfile', this.data().userId]] as const);
}
