/*
 * Holds the backend's operations as rows of a table, so that declarations, dispatch code and the
 * like can come from one list. Each list macro takes the name of another macro and applies it to
 * its rows, always with the same five arguments. No commas or semicolons stand between the rows,
 * so the macro passed in has to bring its own punctuation. The names in a row are mere tokens
 * until then: a misspelt record type shows up only where a list is expanded. Logins, ordinary
 * operations and those without parameters have separate lists, which the last macro joins.
 */
#pragma once

#include "game/backend/protocol/CommunityRecords.h"

// The backend's API as X-macros, from which both client and backend are generated. Each row: read or write, who may
// call it, its name, the request and the result. To add an operation, add a row here and a function of that name in
// `service/calls`.

// Later requests are made as the player who has logged in.
#define BACKEND_LOGINS(OPERATION)                                                                                      \
	OPERATION(Write, Anybody, LoginWithCustomID, DeviceLoginRequest, LoginResult)                                      \
	OPERATION(Write, Anybody, LoginWithAndroidDeviceID, DeviceLoginRequest, LoginResult)                               \
	OPERATION(Write, Anybody, LoginWithIOSDeviceID, DeviceLoginRequest, LoginResult)                                   \
	OPERATION(Write, Anybody, LoginWithFacebook, FacebookLoginRequest, LoginResult)

// With an OPERATION that expands to "void Name(const Request&);", the row of GetUserData becomes
// "void GetUserData(const KeysRequest&);". Operations may share records: the three leaderboard
// rows differ only in their names, and the name alone tells them apart. NoRecord as the result
// means that success brings no data. Notes between the rows have to be block comments, because the
// backslashes join all lines into one and a line comment would swallow the rows after it. The last
// row has no backslash, so a row added below it needs one put there first.
#define BACKEND_OPERATIONS(OPERATION)                                                                                  \
	/* Login */                                                                                                        \
	OPERATION(Write, Player, LinkCustomID, LinkDeviceRequest, NoRecord)                                                \
	OPERATION(Write, Player, LinkAndroidDeviceID, LinkDeviceRequest, NoRecord)                                         \
	OPERATION(Write, Player, LinkIOSDeviceID, LinkDeviceRequest, NoRecord)                                             \
	OPERATION(Write, Anybody, LinkFacebookAccount, LinkFacebookRequest, NoRecord)                                      \
	OPERATION(Read, Anybody, GetPlayFabIDsFromFacebookIDs, FacebookIdsRequest, FacebookIdsResult)                      \
	OPERATION(Write, Anybody, RegisterPlayFabUser, RegisterUserRequest, RegisterUserResult)                            \
	OPERATION(Write, Anybody, SendAccountRecoveryEmail, RecoveryEmailRequest, NoRecord)                                \
	/* What all players share */                                                                                       \
	OPERATION(Read, PlayerOrServer, GetTitleData, KeysRequest, TitleDataResult)                                        \
	OPERATION(Read, PlayerOrServer, GetCatalogItems, CatalogRequest, CatalogResult)                                    \
	OPERATION(Read, PlayerOrServer, GetStoreItems, StoreRequest, StoreResult)                                          \
	OPERATION(Read, PlayerOrServer, GetTitleNews, NewsRequest, NewsResult)                                             \
	OPERATION(Read, PlayerOrServer, GetContentDownloadUrl, ContentUrlRequest, ContentUrlResult)                        \
	/* The player's own account */                                                                                     \
	OPERATION(Read, Player, GetPlayerCombinedInfo, CombinedInfoRequest, CombinedInfoResult)                            \
	OPERATION(Read, Player, GetUserData, KeysRequest, UserDataResult)                                                  \
	OPERATION(Write, Player, UpdateUserData, UpdateUserDataRequest, NoRecord)                                          \
	OPERATION(Write, Player, UpdateUserTitleDisplayName, DisplayNameRecord, DisplayNameRecord)                         \
	OPERATION(Write, Player, UpdateAvatarUrl, AvatarRequest, NoRecord)                                                 \
	OPERATION(Write, Player, PurchaseItem, PurchaseRequest, NoRecord)                                                  \
	/* Not a `Write`, because events needn't wait in the queue of writes */                                            \
	OPERATION(Read, Player, WritePlayerEvent, PlayerEventRequest, NoRecord)                                            \
	/* Other players */                                                                                                \
	OPERATION(Read, Player, GetPlayerProfile, PlayerRequest, ProfileResult)                                            \
	OPERATION(Read, Player, GetLeaderboard, LeaderboardRequest, LeaderboardResult)                                     \
	OPERATION(Read, Player, GetLeaderboardAroundPlayer, LeaderboardRequest, LeaderboardResult)                         \
	OPERATION(Read, Player, GetFriendLeaderboard, LeaderboardRequest, LeaderboardResult)                               \
	OPERATION(Read, Player, GetPlayerStatisticVersions, StatisticRequest, StatisticVersionsResult)                     \
	OPERATION(Read, Player, GetSharedGroupData, SharedGroupRequest, SharedGroupResult)                                 \
	OPERATION(Write, Player, UpdateSharedGroupData, UpdateSharedGroupRequest, NoRecord)                                \
	/* Matches */                                                                                                      \
	OPERATION(Read, Player, Matchmake, MatchmakeRequest, MatchmakeResult)                                              \
	OPERATION(Read, Player, GetCurrentGames, CurrentGamesRequest, CurrentGamesResult)                                  \
	/* One of the backend's own functions */                                                                           \
	OPERATION(Write, PlayerOrServer, ExecuteCloudScript, CloudScriptRequest, CloudScriptResult)

// Operations whose requests have no parameters.
#define BACKEND_OPERATIONS_WITHOUT_REQUEST(OPERATION)                                                                  \
	OPERATION(Write, Anybody, UnlinkFacebookAccount, NoRecord, NoRecord)                                               \
	OPERATION(Read, PlayerOrServer, GetTime, NoRecord, TimeResult)                                                     \
	OPERATION(Read, Player, GetFriendsList, NoRecord, FriendsResult)

// For code that treats all operations alike; code that handles logins or operations without
// parameters in its own way expands the separate lists instead. A row belongs in exactly one of
// the three lists, otherwise it is expanded twice here and may define the same name twice.
// Operations without parameters still name NoRecord as their request, so one macro with five
// parameters fits all rows. OPERATION can be passed on by name because a function-like macro is
// not expanded until parentheses follow it. Logins come first, which matters to anything that
// numbers the rows by position.
#define ALL_BACKEND_OPERATIONS(OPERATION)                                                                              \
	BACKEND_LOGINS(OPERATION)                                                                                          \
	BACKEND_OPERATIONS(OPERATION)                                                                                      \
	BACKEND_OPERATIONS_WITHOUT_REQUEST(OPERATION)
