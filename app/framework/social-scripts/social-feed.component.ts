import { Component, computed, inject, input } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';

/** What a social medium's script embeds. Without `allow-same-origin` it reaches neither the app nor its storage. */
@Component({
  selector: 'app-social-feed',
  styles: `
    iframe {
      display: block;
      width: 100%;
      height: 420px;
      border: 1px solid var(--line-color);
      border-radius: var(--radius-small);
      box-sizing: border-box;
      color-scheme: light;
      background: white;
    }
  `,
  template: `<iframe sandbox="allow-scripts allow-popups" loading="lazy" [title]="name()" [srcdoc]="page()"></iframe>`,
})
export class SocialFeedComponent {
  readonly script = input.required<string>();
  readonly name = input.required<string>();
  readonly #sanitizer = inject(DomSanitizer);

  protected readonly page = computed(() =>
    this.#sanitizer.bypassSecurityTrustHtml(
      `<!doctype html><base target="_blank"><body style="font-family: sans-serif">${this.script()}`,
    ),
  );
}
