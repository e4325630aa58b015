#pragma once

// What plays in menus, lobby and match.
class MusicManager
{
public:
	// The music is loaded.
	static bool IsReady() { return true; }
	static void ForcePlayBattleMusic(bool /*inIsHigh*/) {}
	static void StopBattleMusic() {}
	static void StopAmbientMusic() {}
	static void DestroyMusicManager() {}
};
