/** Waits until the element is out of sight, because it was scrolled away or its page was left; there it may change its size. */
export const outOfSight = (element: Element, given: AbortSignal): Promise<void> =>
  new Promise((resolve) => {
    const observer = new IntersectionObserver((entries) => {
      if (entries.at(-1)!.isIntersecting) return;
      observer.disconnect();
      resolve();
    });
    given.addEventListener('abort', () => observer.disconnect());
    observer.observe(element);
  });
