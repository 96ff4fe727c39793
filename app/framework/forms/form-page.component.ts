import { Component, computed, inject, input, resource, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { filter } from 'rxjs';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { SocketService } from '../../core/sockets/socket-service.ts';
import type { PageTitleItem } from '../header/page-header-items.ts';
import { PageheaderComponent } from '../header/page-header.component.ts';
import type { Kind } from '../kinds/kind.ts';
import { PageContexts } from '../kinds/page-context.ts';
import { RecordHistoryComponent } from '../views/record-history.component.ts';
import { RecordUnreadComponent } from '../views/record-unread.component.ts';
import { FormComponent } from './form.component.ts';
import { RecordForm, type WantedForm } from './record-form.ts';

/** The page that makes or changes one record. */
@Component({
  selector: 'app-form-page',
  imports: [FormComponent, PageheaderComponent, RecordHistoryComponent, RecordUnreadComponent, TranslatePipe],
  templateUrl: './form-page.component.html',
  styleUrl: '../views/record-page.scss',
  host: { class: 'whole-form' },
})
export class FormPageComponent {
  readonly kind = input.required<Kind<StoredRecord>>();
  readonly mode = input.required<WantedForm['mode']>();
  readonly id = input<string>();
  readonly #route = inject(ActivatedRoute);
  readonly #contexts = inject(PageContexts);

  protected readonly context = computed(() => this.#contexts.of(this.kind(), this.#route));
  readonly #wanted = computed(() => ({
    context: this.context(),
    mode: this.mode(),
    id: this.id(),
    // Not an input, which a query key of the same name would fill.
    variant: this.#route.snapshot.data['variant'] as string | undefined,
  }));
  protected readonly state = new RecordForm(this.#wanted);
  protected readonly loaded = resource({
    params: this.#wanted,
    loader: () => untracked(() => this.state.load()).then(() => true),
  });
  constructor() {
    inject(SocketService)
      .accessChanged.pipe(
        filter(() => !!this.id() && !this.state.form.hasInput()),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.state.followAccess().catch(() => this.loaded.reload()));
  }

  /** What was entered stays in sight when somebody else closes the record meanwhile. */
  protected readonly isClosed = computed(() => this.state.isClosed() && !this.state.form.hasInput());
  protected readonly titles = computed((): PageTitleItem[] => {
    const [{ parentName }, name] = [this.context(), this.state.name()];
    return [
      ...(parentName ? [{ value: parentName }, { key: '', value: '-' }] : []),
      { key: this.kind().recordTitle ?? this.kind().title },
      ...(name ? [{ value: name }] : []),
      { key: '', value: '-' },
      { key: this.state.label() },
    ];
  });
}
