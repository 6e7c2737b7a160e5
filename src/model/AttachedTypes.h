// What can hang under which kind. Whoever looks a kind up takes what is there for an attribute of its class.
#pragma once

#include "model/AttachKeys.h"

class PRJEntity;

bool canHangUnder(AttachKind kind, const PRJEntity& entity);
