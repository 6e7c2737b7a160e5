/*
 * Hands a transient control to the visitor's method for it.
 */
#include "grid/PRJTransientControl.h"

#include "model/ZYNVisitor.h"

void PRJTransientControl::accept(ZYNVisitor& visitor) { visitor.visitPRJTransientControl(*this); }
