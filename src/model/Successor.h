// What an object takes over from the one whose place in the model it takes: how it is shown and whether it takes part,
// its products and notes, and the attributes, groups and grid constraints of its own, but for surface finishes. Serial,
// name, place and size are the caller's.
#pragma once

class PRJTransfObj;

void succeed(PRJTransfObj& successor, const PRJTransfObj& predecessor);
// Surface finishes, which a block keeps while it has holes and shows none.
void passOnFinish(PRJTransfObj& successor, const PRJTransfObj& predecessor);
