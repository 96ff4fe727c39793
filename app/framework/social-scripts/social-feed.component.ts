/*
 * Posts a script's text into a sandboxed frame each time that frame has loaded. The loop runs over
 * a list of one and tracks the text itself, so a changed script gets a new frame instead of
 * joining the old one in its page.
 */
import { Component, input } from '@angular/core';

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
  template: `
    @for (text of [script()]; track text) {
      <iframe
        #frame
        src="assets/social-feed.html"
        sandbox="allow-scripts allow-popups"
        loading="lazy"
        [title]="name()"
        (load)="frame.contentWindow?.postMessage(text, '*')"
      ></iframe>
    }
  `,
})
export class SocialFeedComponent {
  readonly script = input.required<string>();
  readonly name = input.required<string>();
}
