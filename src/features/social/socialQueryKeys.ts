/** The query keys of the social backend. Without a viewer in them, they hold only until the sign-out. */
export const socialQueryKeys = {
  all: ['social'],
  me: ['social', 'me'],
} as const;
