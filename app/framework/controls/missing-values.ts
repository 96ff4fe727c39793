import type { AbstractControl } from '@angular/forms';
import type { ErrorStateMatcher } from '@angular/material/core';

/** Who only passes a required field has done nothing wrong: it turns red when the form is sent, with its message. */
export const toleratesMissing: ErrorStateMatcher = {
  isErrorState: (control: AbstractControl | null) =>
    !!control?.touched && Object.keys(control.errors ?? {}).some((fault) => fault !== 'required'),
};
