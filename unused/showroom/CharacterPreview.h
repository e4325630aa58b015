#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/defs/characters/MaskDefs.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/defs/items/ArmorDefs.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponID.h"

#include <string>
#include <vector>

namespace engine
{
class Animator;
class Camera;
class Label;
template <class Record>
class RecordDescription;
} // namespace engine

class ShooterComponent3PV;

// Preview of characters: dresses them with the game's own loaders, and lets all of them perform a list of acts. If
// m_Views is set, each act also gets views for screenshots.
class CharacterPreview final : public engine::Component
{
public:
	struct Person
	{
		PlayerDefs::PlayerCharacter m_Character = PlayerDefs::PlayerCharacter::Unknown;
		MaskDefs::MaskID m_Mask = MaskDefs::MaskID::None;
		ArmorDefs::ArmorID m_Armor = ArmorDefs::ArmorID::NoArmour;
		WeaponDefs::WeaponID m_Weapon = WeaponDefs::WeaponID::M16;
		int m_WeaponType = 2; // the animator's Weapon_Type

		static void Describe(engine::RecordDescription<Person>& outRecord);
	};
	// Animator parameter.
	struct Setting
	{
		std::string m_Name;
		float m_Value = 1.0f;

		static void Describe(engine::RecordDescription<Setting>& outRecord);
	};
	struct Act
	{
		std::string m_Name;
		float m_Seconds = 2.0f;
		std::vector<float> m_Pictures;     // seconds after its start; empty: at 60%
		engine::Ref<engine::Camera> m_Eye; // nullptr: the first of m_Eyes
		std::vector<Setting> m_Settings;
		float m_Pitch = 0.0f; // how far up all characters aim, in degrees
		std::string m_Speech; // voice line that each character says
		bool m_IsBlinking = false;
		bool m_IsFiring = false;
		bool m_IsDeadly = false;
		float m_Overkill = 1.0f; // damage beyond the remaining health
		bool m_IsHeadShot = false;
		DestructionDefs::DamageType m_Damage = DestructionDefs::DamageType::ShotSmall;

		static void Describe(engine::RecordDescription<Act>& outRecord);
	};

	void HandleCreated() override;
	void HandleStarted() override;

	// The cameras stay off until shortly before the moment of the screenshot.
	void BeginPicture(std::size_t inAct, float inMoment);
	void EndPicture(std::size_t inAct);

	static void Describe(engine::TypeDescription& outType);

private:
	void AddViews(std::size_t inAct);
	engine::Vector3 PositionOf(std::size_t inPlace) const;
	void SpawnCharacter(const Person& inPerson, std::size_t inPlace);
	engine::Task ShowWeapon(engine::Ref<engine::SceneObject> inWeapon);
	engine::Task ShowActs();
	// Returns how long the characters rest before the act.
	static float SecondsBefore(const Act& inAct);
	engine::Task TakePicture(const Act& inAct, float inMoment);
	void Look(const Act* inAct);
	void Show(const Act& inAct);
	void End(const Act& inAct);
	static void SetAnimator(engine::Animator& outAnimator, const Act& inAct, bool inHasMask);
	void Fire(std::size_t inPlace, bool inIsFiring);
	void Speak(std::size_t inPlace, const std::string& inLine);
	static void Kill(engine::SceneObject& outPerson, const Act& inAct);
	void Revive();

	engine::Template m_Player; // with a loader for third-person models
	std::vector<Person> m_People;
	std::vector<Act> m_Acts;
	float m_Gap = 1.2f;  // in metres
	float m_Turn = 0.0f; // of each character, in degrees
	int m_PerRow = 100;
	engine::Vector3 m_NextRow; // offset from one row to the next
	std::vector<engine::Ref<engine::Camera>> m_Eyes;
	engine::Ref<engine::SceneObject> m_Views;
	engine::Ref<engine::Label> m_Title;
	std::vector<engine::Ref<engine::SceneObject>> m_Bots; // the scene's bots, which perform the acts, too
	std::vector<engine::Ref<engine::SceneObject>> m_Players;
	std::vector<engine::Ref<ShooterComponent3PV>> m_Weapons; // in the characters' hands
	engine::TaskHandle m_Show;
};

// View for one screenshot of an act.
class ActView final : public engine::Component
{
public:
	engine::Ref<CharacterPreview> m_Preview;
	std::size_t m_Act = 0;
	float m_Moment = 0.0f;

	void HandleEnabled() override { m_Preview->BeginPicture(m_Act, m_Moment); }
	void HandleDisabled() override;
};
