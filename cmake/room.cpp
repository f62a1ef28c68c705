// Lets a room exist before it has sources of its own.
