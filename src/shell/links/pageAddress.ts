// A phone hands its links to the navigator, which asks `redirectSystemPath` about each.
