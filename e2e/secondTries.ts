import type { Reporter, TestCase } from '@playwright/test/reporter';
import { tellSecondTries } from '../tools/secondTries.mts';

/** Names the browser tests that passed only on the second try. */
export default class SecondTries implements Reporter {
  private readonly tests = new Set<TestCase>();

  onTestEnd(test: TestCase) {
    this.tests.add(test);
  }

  onEnd() {
    const flaky = [...this.tests].filter((test) => test.outcome() === 'flaky');
    tellSecondTries(
      flaky.map(({ location, title }) => `${location.file.replace(/.*\/(?=e2e\/)/, '')}: ${title}`),
    );
  }

  printsToStdio() {
    return false;
  }
}
