#pragma once

// The operations of the backend that need nothing but to be sent: how they get in line, their names, what is sent and
// what comes back. A new one is a row here, and one in `service/calls`.
#define BACKEND_OPERATIONS(OPERATION)                                                                                  \
	/* Login */                                                                                                        \
	OPERATION(Write, LinkCustomID, LinkDeviceRequest, NoRecord)                                                        \
	OPERATION(Write, LinkAndroidDeviceID, LinkDeviceRequest, NoRecord)                                                 \
	OPERATION(Write, LinkIOSDeviceID, LinkDeviceRequest, NoRecord)                                                     \
	OPERATION(Write, LinkFacebookAccount, LinkFacebookRequest, NoRecord)                                               \
	OPERATION(Read, GetPlayFabIDsFromFacebookIDs, FacebookIdsRequest, FacebookIdsResult)                               \
	OPERATION(Write, RegisterPlayFabUser, RegisterUserRequest, RegisterUserResult)                                     \
	OPERATION(Write, SendAccountRecoveryEmail, RecoveryEmailRequest, NoRecord)                                         \
	/* What all players share */                                                                                       \
	OPERATION(Read, GetTitleData, KeysRequest, TitleDataResult)                                                        \
	OPERATION(Read, GetCatalogItems, CatalogRequest, CatalogResult)                                                    \
	OPERATION(Read, GetStoreItems, StoreRequest, StoreResult)                                                          \
	OPERATION(Read, GetTitleNews, NewsRequest, NewsResult)                                                             \
	OPERATION(Read, GetContentDownloadUrl, ContentUrlRequest, ContentUrlResult)                                        \
	/* The player's own account */                                                                                     \
	OPERATION(Read, GetPlayerCombinedInfo, CombinedInfoRequest, CombinedInfoResult)                                    \
	OPERATION(Read, GetUserData, KeysRequest, UserDataResult)                                                          \
	OPERATION(Write, UpdateUserData, UpdateUserDataRequest, NoRecord)                                                  \
	OPERATION(Write, UpdateUserTitleDisplayName, DisplayNameRecord, DisplayNameRecord)                                 \
	OPERATION(Write, UpdateAvatarUrl, AvatarRequest, NoRecord)                                                         \
	OPERATION(Write, PurchaseItem, PurchaseRequest, NoRecord)                                                          \
	OPERATION(Read, WritePlayerEvent, PlayerEventRequest, NoRecord)                                                    \
	/* Other players */                                                                                                \
	OPERATION(Read, GetPlayerProfile, PlayerRequest, ProfileResult)                                                    \
	OPERATION(Read, GetLeaderboard, LeaderboardRequest, LeaderboardResult)                                             \
	OPERATION(Read, GetLeaderboardAroundPlayer, LeaderboardRequest, LeaderboardResult)                                 \
	OPERATION(Read, GetFriendLeaderboard, LeaderboardRequest, LeaderboardResult)                                       \
	OPERATION(Read, GetPlayerStatisticVersions, StatisticRequest, StatisticVersionsResult)                             \
	OPERATION(Read, GetSharedGroupData, SharedGroupRequest, SharedGroupResult)                                         \
	OPERATION(Write, UpdateSharedGroupData, UpdateSharedGroupRequest, NoRecord)                                        \
	/* Matches */                                                                                                      \
	OPERATION(Read, Matchmake, MatchmakeRequest, MatchmakeResult)                                                      \
	OPERATION(Read, GetCurrentGames, CurrentGamesRequest, CurrentGamesResult)                                          \
	/* One of the backend's own functions */                                                                           \
	OPERATION(Write, ExecuteCloudScript, CloudScriptRequest, CloudScriptResult)
