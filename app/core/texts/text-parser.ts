import { Injectable } from '@angular/core';
import { type InterpolationParameters, TranslateDefaultParser } from '@ngx-translate/core';
import { chosenWord } from '../../../domain/records/chosen-word.ts';
import { session } from '../session/session.ts';

/**
 * Also takes `{{count|view|views}}`, of which the first word goes with one, and `{{enterprise|SCHOOLS=school|place}}`, of
 * which the type of the enterprise chooses one: the parameter `enterprise`, or else the one that the person is in.
 */
@Injectable()
export class TextParser extends TranslateDefaultParser {
  override templateMatcher = /{{\s?([^{}]*?)\s?}}/g;

  override interpolate(...[text, params = {}, context]: Parameters<TranslateDefaultParser['interpolate']>) {
    return super.interpolate(text, params, context);
  }

  protected override getInterpolationReplacement(
    params: InterpolationParameters,
    key: string,
    context?: Parameters<TranslateDefaultParser['interpolate']>[2],
  ): string | undefined {
    const [name, ...words] = key.split('|');
    const value = super.getInterpolationReplacement(params, name!, context);
    if (!words.length) return value;
    const own = name === 'enterprise' ? session.enterprise?.enterprise_type?.lookup_name : undefined;
    return chosenWord(name!, words, value ?? own);
  }
}
