import { Component, input } from '@angular/core';
import type { ProfileListData } from '../../core/users/profile-lists.ts';
import { RecordListComponent } from '../../framework/lists/record-list.component.ts';
import { withoutTabs } from '../consultations/consultation-list.ts';
import { surveys } from './surveys.ts';

/** The surveys that a person organizes, as a section of their profile. */
@Component({
  selector: 'app-surveys-list',
  imports: [RecordListComponent],
  template: `<app-record-list [kind]="kind" [query]="[['organized_by', data().userId]]" [toolbar]="false" />`,
})
export class SurveysListComponent {
  readonly data = input.required<ProfileListData>();
  protected readonly kind = withoutTabs(surveys);
}
