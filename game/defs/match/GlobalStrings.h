#pragma once

// Keys and texts that backend, menus and match share.
namespace GlobalStrings
{

// Title data
inline constexpr const char* GameScore = "GameScore";
inline constexpr const char* GameSettings = "GameSettings";
inline constexpr const char* InactivitySettings = "InactivitySettings";

// Text keys
inline constexpr const char* ErrorSyncTitle = "Error_Sync_Title";
inline constexpr const char* ErrorSyncMessage = "Error_Sync_Message";

} // namespace GlobalStrings
