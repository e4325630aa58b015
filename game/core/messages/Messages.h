#pragma once

// Messages that can be broadcast with Messenger. A comment names the arguments of a message; the others have no
// arguments. Data files refer to the names, so they must not change.
enum class Messages
{
	None = 0,
	GetUserAccountInfoSuccess = 1,
	LoginSuccess = 2,
	LoginFailed = 3,
	PfDataReceived = 4, // std::string: the name of the backend request that completed
	PfDataFailed = 5,   // std::string: the name of the backend request that failed
	UserName = 6,       // std::string
	Cash = 7,           // std::int64_t
	Gold = 8,           // std::int64_t
	SafesRecalculate = 9,
	OpenSafeScreen = 10, // int: slot id
	OpenSafeAction = 11,
	OpenSafeRewardReceived = 12, // OpenedSafeData
	ItemInfoEquip = 13,
	ItemInfoUpgrade = 14,
	FreeSafeTimer = 15,        // std::int64_t
	RankPointsUpdated = 16,    // ReceivedRankPoints
	ElitePositionUpdated = 17, // int
	OldElitePositionUpdated = 18,
	SetSafeReward = 19, // int: safe id
	StartSafeReward = 20,
	OpenPurchaseSafeScreen = 21, // int, int, int: safe id, rank id, gold
	PurchaseCardOne = 22,
	PurchaseCardAll = 23,
	CardPurchased = 24,
	ShopInitialized = 25, // bool
	ShopSkuReceived = 26,
	RankPointsStringUpdated = 27, // std::string
	InfoSelectedLoadoutItem = 28,
	UserNameChanged = 29, // bool, int: success, the backend's error code
	ChatSuscribedChannel = 30,
	ChatUnSuscribedChannel = 31,
	ChatOnGetMessages = 32,
	PrelobbyRemovePlayer = 33, // std::string: the player's name
	PlayerIconSaved = 34,
	SafeRewardAnimationEnded = 35,
	MatchmakerFailedExit = 36,
	EliteLeaderboardReceived = 37, // std::string: "CurrentLeaderboard" or "LastSeasonLeaderboard"
	EliteLeaderboardFailed = 38,
	SettingsClose = 39,
	MenuTutorialIsActive = 40, // bool
	TutorialShowFull = 41,     // bool
	InfamyDailyClose = 42,
	VoidTouchEnable = 43, // bool
	SearchFriend = 44,
	SearchFriendResult = 45, // std::string
	RequestFriendsRefresh = 46,
	FriendsListRefreshed = 47,
	GameManagerInit = 48,
	FbLinked = 49,                      // bool: whether the account is linked
	FbAlreadyLinkedToOtherAccount = 50, // std::string: the other account's display name
	SaveMigrationData = 51,             // std::string
};
