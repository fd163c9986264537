// Stands in for a component that has no sources yet.
