#pragma once

#include "engine/core/Subscriptions.h"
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

// Notice that another player's ability affects the local player: shows the user and the effect. Limited to one notice
// every three seconds.
class AbilityNoticeHUD : public HUDBase
{
public:
	// Derived classes that override these must call the base version.
	static void Describe(engine::TypeDescription& outType);
	void HandleDisabled() override;

protected:
	// The text of inKey contains "{0}" for the name, which is green for friends. The frame and enemies' names have the
	// colour of the side that used the ability, as in the kill feed.
	AbilityNoticeHUD(const char* inKey, const char* inElement, bool inIsOfEnemy)
	    : m_Key(inKey), m_Element(inElement), m_IsOfEnemy(inIsOfEnemy)
	{
	}

	// Rate limit: returns the seconds to wait, or returns 0 and counts a notice as shown now.
	float ReserveTime();
	void ShowNotification(const std::string& inName, int inSpriteIndex);
	void HideNotification();
	// Clears the notice a second after it was hidden, unless a newer one is shown.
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
	double m_TimeStamp = 0.0; // time of the last notice
	SpriteLoader::RequestHolder m_RequestHolder;
};

// An enemy's jammer: while it works, the player can't see the state of the drills, throw anything or use their ability.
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
	// The first entry of each list belongs to the button for throwing.
	std::vector<engine::Ref<ScreenEffect>> m_ParticleSystemsButtons;
	std::vector<engine::Ref<engine::SceneObject>> m_GOsToActivate;
	std::vector<engine::Ref<engine::SceneObject>> m_GOsToActivateAndDeactivate;
	engine::Ref<PlayerStatus> m_PlayerState;
	engine::Subscriptions m_PlayerSubscriptions;
	bool m_IsECMJammed = false;
};

// An ammo bag that has refilled the player's ammunition.
class ExtraAmmoHUD final : public AbilityNoticeHUD
{
public:
	ExtraAmmoHUD();

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;

protected:
	void InitCurrentClientPlayerGameData() override {}

private:
	engine::Task RegisterToMessages();
	void ExtraAmmoMessageReceived(const ExtraAmmoMessageHolder& inMessage);
	engine::Task InvokePersonalMessage(ExtraAmmoMessageHolder inMessage, float inDelay);
	engine::Task AddPersonalMessage(ExtraAmmoMessageHolder inMessage, int inTaskID);

	engine::Ref<ScreenEffect> m_AbilityAmmo;
};
