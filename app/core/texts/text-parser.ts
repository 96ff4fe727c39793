import { Injectable } from '@angular/core';
import { type InterpolationParameters, TranslateDefaultParser } from '@ngx-translate/core';

/** Also takes `{{count|view|views}}`, of which the first word goes with one. */
@Injectable()
export class TextParser extends TranslateDefaultParser {
  override templateMatcher = /{{\s?([^{}]*?)\s?}}/g;

  protected override getInterpolationReplacement(
    params: InterpolationParameters,
    key: string,
    context?: Parameters<TranslateDefaultParser['interpolate']>[2],
  ): string | undefined {
    const [name, one, many] = key.split('|');
    const value = super.getInterpolationReplacement(params, name!, context);
    return one === undefined || value === undefined ? value : value === '1' ? one : many;
  }
}
