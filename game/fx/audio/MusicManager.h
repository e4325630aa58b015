#pragma once

// What plays in menus, lobby and match.
// STAND-IN: silent and always ready, as long as there is no music.
class MusicManager
{
public:
	// The music is loaded.
	static bool IsReady() { return true; }
	enum class MusicType : int
	{
		None = 0,
		Ambient = 1,
		BattleLow = 2,
		BattleHigh = 3
	};

	static void PlayAmbientMusic(MusicType /*inType*/) {}
	// Fades out at its own pace.
	static void StopAmbientMusicLazy() {}
	static void ForcePlayBattleMusic(bool /*inIsHigh*/) {}
	static void StopBattleMusic() {}
	static void StopAmbientMusic() {}
	static void DestroyMusicManager() {}
};
