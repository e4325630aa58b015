#pragma once

namespace service
{

struct Backend;

// Whoever left a match and did not come back has lost it once it is over.
void BookDefeats(Backend& inBackend);

} // namespace service
