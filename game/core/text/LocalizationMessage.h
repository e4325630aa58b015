#pragma once

namespace TextLocalization
{

// Whoever changes the language calls this: every component with an operation "OnLocalize" fetches its texts anew.
void SendOnLocalize();

} // namespace TextLocalization
