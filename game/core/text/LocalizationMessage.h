#pragma once

namespace TextLocalization
{

// Call it after changing the language: every component with an operation "OnLocalize" updates its texts.
void SendOnLocalize();

} // namespace TextLocalization
