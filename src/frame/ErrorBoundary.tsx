import { Component, type ReactNode } from 'react';
import { captureHandledError } from '@/core/analytics';

interface ErrorBoundaryProps {
  /** Where the report says it happened, such as "sheet.chat-sheet". */
  location: string;
  /** What stands in place of the children. `retry` builds them anew. */
  fallback: (retry: () => void, error: unknown) => ReactNode;
  children?: ReactNode;
}

interface Failure {
  hasFailed: boolean;
  error?: unknown;
}

/** Keeps a render error, or a file that could not be fetched, from taking more than its children down. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, Failure> {
  override state: Failure = { hasFailed: false };

  static getDerivedStateFromError(error: unknown) {
    return { hasFailed: true, error };
  }

  override componentDidCatch(error: unknown) {
    captureHandledError(error, { location: this.props.location, deduplicate: true });
  }

  private readonly retry = () => this.setState({ hasFailed: false });

  override render() {
    return this.state.hasFailed ? this.props.fallback(this.retry, this.state.error) : this.props.children;
  }
}
