#include "model/PRJNotes.h"

#include "model/ZYNVisitor.h"

void PRJNotes::accept(ZYNVisitor& visitor) { visitor.visitPRJNotes(*this); }
