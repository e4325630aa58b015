#pragma once

#include "game/assets/loading/SpriteLoader.h"
#include "game/characters/health/HitInfo.h"
#include "game/hud/status/HUDBase.h"
#include "game/stats/feed/MessageHolders.h"

#include <vector>

namespace engine
{
class Image;
class Label;
} // namespace engine

class DrillUpdaterHUD;
class PlayerStatus;
class ScreenEffect;

// Somebody else's ability has reached the player: whose, and what it does to him. At most one notice in three seconds.
class AbilityNoticeHUD : public HUDBase
{
public:
	// A class that overrides one of these calls it as well.
	static void Describe(engine::TypeDescription& outType);
	void HandleDisabled() override;

protected:
	// With "{0}" for the name. The frame has the other side's colour for what enemies do.
	AbilityNoticeHUD(const char* inKey, const char* inElement, bool inIsOfEnemy)
	    : m_Key(inKey), m_Element(inElement), m_IsOfEnemy(inIsOfEnemy)
	{
	}

	// Seconds until the next notice may be shown; 0: now, and it is counted.
	float ReserveTime();
	void ShowNotification(const std::string& inName, int inSpriteIndex);
	void HideNotification();
	// A second after it was hidden, unless a newer one has come.
	engine::Task EmptyWhenGone(int inTaskID);
	void Empty();

	int m_PersonalMessageTaskID = 0;

private:
	const char* m_Key;
	const char* m_Element;
	bool m_IsOfEnemy;

	engine::Ref<engine::Label> m_NameText;
	engine::Ref<engine::RawImage> m_Sprite;
	engine::Ref<engine::Image> m_Frame;
	double m_TimeStamp = 0.0; // of the last notice
	SpriteLoader::RequestHolder m_RequestHolder;
};

// An enemy's jammer: for a while the player sees nothing of the drills, and neither throws nor uses his ability.
class JammerHUD final : public AbilityNoticeHUD
{
public:
	JammerHUD();

	bool IsECMJammed() const { return m_IsECMJammed; }

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	void InitCurrentClientPlayerGameData() override;

private:
	engine::Task RegisterToMessages();
	void JammerMessageReceived(const JammerMessageHolder& inMessage);
	engine::Task InvokePersonalMessage(JammerMessageHolder inMessage, float inDelay);
	engine::Task AddPersonalMessage(JammerMessageHolder inMessage, int inTaskID);
	void EnableECMJam(bool inIsOn);
	void BlockControls(bool inBlock);
	void ShowOnControls(bool inIsOn);
	void FollowPlayer(PlayerStatus* inStatus);
	void OnReset();
	void OnDestruction(float, DestructionDefs::DamageType, const HitInfo*);

	engine::Ref<DrillUpdaterHUD> m_DrillUpdaterHUD;
	std::vector<engine::Ref<ScreenEffect>> m_ParticleSystems;
	// The first of each belongs to the button for throwing.
	std::vector<engine::Ref<ScreenEffect>> m_ParticleSystemsButtons;
	std::vector<engine::Ref<engine::SceneObject>> m_GOsToActivate;
	std::vector<engine::Ref<engine::SceneObject>> m_GOsToActivateAndDeactivate;
	engine::Ref<PlayerStatus> m_PlayerState;
	bool m_IsECMJammed = false;
};

// A friend's bag of ammunition.
class ExtraAmmoHUD final : public AbilityNoticeHUD
{
public:
	ExtraAmmoHUD();

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	void InitCurrentClientPlayerGameData() override {}

private:
	engine::Task RegisterToMessages();
	void ExtraAmmoMessageReceived(const ExtraAmmoMessageHolder& inMessage);
	engine::Task InvokePersonalMessage(ExtraAmmoMessageHolder inMessage, float inDelay);
	engine::Task AddPersonalMessage(ExtraAmmoMessageHolder inMessage, int inTaskID);

	engine::Ref<ScreenEffect> m_AbilityAmmo;
};
