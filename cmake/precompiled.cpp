// Compiled once for the standard headers that all folders share.
