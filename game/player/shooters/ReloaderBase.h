#pragma once

#include "game/ai/framework/DistanceInfo.h"
#include "game/fx/audio/ReloadAudio.h"
#include "game/input/actions/InputDefs.h"
#include "game/player/viewmodel/WeaponAnimators.h"

#include <vector>

namespace engine
{
class AudioClip;
class AudioSource;
} // namespace engine

class BasicBrain;
class PlayerData;
class WeaponItem;
class WeaponSelector;

// Reloads a first-person firearm: when the player wants to, when they fire with an empty magazine, and automatically on
// touch screens. An event in the animation's clip adds the rounds.
class ReloaderBase : public engine::Component, public ReloadAudio
{
public:
	using Progress = ReactionDefs::AnimatorStateProgress;
	using ButtonStateInfo = InputSystem::InputDefs::ButtonStateInfo;

	// Parameters: whether rounds are requested, how many (0: as many as fit), and the duration of the reload in
	// seconds.
	engine::Event<bool, int, float> OnReloadingBegun;

	bool IsReloading() const;
	void SetIsReloading(bool inValue);
	// Takes inCount rounds from the reserve; 0 means as many as fit.
	void ReloadClip(int inCount);
	// Loads the rounds that the player's client has reported.
	virtual void ReloadOnServer(int inCount) { ReloadClip(inCount); }
	// In seconds.
	virtual float GetReloadLength() const;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleStarted() override;
	void HandleDisabled() override;

	// --- Not called yet ---
	void SetReloadValueToAnimator(bool inWants);
	void SetAudioSource(engine::Ref<engine::AudioSource> inSource) { m_AudioSource = std::move(inSource); }

protected:
	virtual void StartReloading();
	virtual void OnReloadButtonStateChanged(const ButtonStateInfo& inState);
	virtual void SetAnimatorValues(bool inWantReload, bool inInterruptReloading);
	virtual bool CanStopReloading() const { return true; }
	virtual void WeaponAnimatorOnReloadStateChanged(Progress inProgress);
	virtual void WeaponItemOnAmmoCountChanged(int inCount);

	void PlayClip(const std::shared_ptr<engine::AudioClip>& inClip);
	bool IsAutomatic() const;
	bool CanReload() const;
	bool IsDead() const;
	// Playback speed that makes the animation last as long as the item's reload time.
	float ReloadMultiplier() const { return m_ReloadMultiplier; }

	::PlayerGameData* GetPlayerGameData() const { return m_PlayerGameData.Get(); }
	WeaponItem* Item() const { return m_WeaponItem.get(); }

	engine::Ref<FirearmWeaponAnimator> m_WeaponAnimator;

	float ClipLength() const { return m_ReloadLength; }
	// The intended duration of the clip in seconds.
	virtual float ClipTime(const WeaponItem& inItem) const;

private:
	void ComputeReloadMultiplier();
	engine::Task PressReload(bool inWants, bool inInterrupt);
	void HandleFireButton(const ButtonStateInfo& inState);
	void HandleReserveChanged(int inCount);
	template <class ShootMode>
	void HandleShootMode(ShootMode);

	void HandleBattleEnd();
	void HandleDeath(int inCombatants, BasicBrain& inBrain, BasicBrain* inKiller);
	void StartAutoReload(int inCount);
	engine::Task AutoReload(float inDelay, int inId);
	bool IsEnemyNear(const engine::Vector3& inPosition, const engine::Vector3& inForward);
	void FindEnemies();

	int m_MinimalAmmoForReload = 1;
	engine::Ref<engine::AudioSource> m_AudioSource;
	std::shared_ptr<engine::AudioClip> m_ReloadSound;
	float m_ReloadLength = 1.0f; // seconds of the clip

	engine::Ref<::PlayerData> m_PlayerData;
	engine::Ref<::PlayerGameData> m_PlayerGameData;
	std::shared_ptr<WeaponItem> m_WeaponItem;
	engine::Ref<WeaponSelector> m_WeaponSelector;
	bool m_IsAutoFireEnabled = false;
	int m_AutoReloadTaskID = 0;
	int m_ReloadRequestID = 0;            // latest `PressReload`
	bool m_IgnoreInventoryEvents = false; // set while this reloader changes the inventory
	float m_ReloadMultiplier = 1.0f;
	double m_ReloadSoundTimeStamp = 0.0;
	double m_ReloadClipTimeStamp = 0.0;
	std::vector<DistanceInfo> m_CachedResult;
};

// Reloads by changing the magazine.
class ReloaderStandart final : public ReloaderBase
{
public:
	static void Describe(engine::TypeDescription& outType) { ReloaderBase::Describe(outType); }
	void HandleEnabled() override;

protected:
	void WeaponAnimatorOnReloadStateChanged(Progress inProgress) override;

private:
	void HandleReloadFinished() { ReloadClip(0); }
};

// Reloads shell by shell, until the magazine is full or the player wants to shoot.
class ReloaderShotgun final : public ReloaderBase
{
public:
	float GetReloadLength() const override;
	void ReloadOnServer(int inCount) override;

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	float ClipTime(const WeaponItem& inItem) const override;
	bool CanStopReloading() const override;
	void WeaponAnimatorOnReloadStateChanged(Progress inProgress) override;

private:
	void HandleHolster(Progress inProgress);
	void HandleReloadLoop(Progress inProgress);
	void HandleReloadOut(Progress inProgress);
	bool WantsToFireByItself() const;

	int m_OnePumpReloadsAmmo = 1;
	std::shared_ptr<engine::AudioClip> m_ReloadOut;
	float m_ReloadInLength = 0.0f; // seconds of the clip
	double m_ReloadOutSoundTimeStamp = 0.0;
	double m_ReloadingTimestamp = -1.0; // when this reload began
};
