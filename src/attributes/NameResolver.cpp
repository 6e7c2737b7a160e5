/*
 * Holds the process-wide resolver as a plain pointer that is never deleted here.
 */
#include "attributes/NameResolver.h"

namespace {

NameResolver* installedResolver = nullptr;

}  // namespace

void NameResolver::install(NameResolver* resolver) { installedResolver = resolver; }
NameResolver* NameResolver::installed() { return installedResolver; }
