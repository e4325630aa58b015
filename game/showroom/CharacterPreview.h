#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/defs/characters/MaskDefs.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/defs/items/ArmorDefs.h"
#include "game/defs/weapons/WeaponDefs.h"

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

// Dresses people by the game's own loaders and lets all of them do one thing after the other, to be looked at. With an
// object for views it also has a picture of each.
class CharacterPreview final : public engine::Component
{
public:
	struct Person
	{
		PlayerDefs::PlayerCharacter m_Character = PlayerDefs::PlayerCharacter::Unknown;
		MaskDefs::MaskID m_Mask = MaskDefs::MaskID::None;
		ArmorDefs::ArmorID m_Armor = ArmorDefs::ArmorID::NoArmour;
		WeaponDefs::WeaponID m_Weapon = WeaponDefs::WeaponID::M16;
		int m_WeaponType = 2; // as the animator has it

		static void Describe(engine::RecordDescription<Person>& outRecord);
	};
	// What the animator is told.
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
		std::vector<float> m_Pictures;     // seconds after its beginning; none: one well into it
		engine::Ref<engine::Camera> m_Eye; // none: the first of all
		std::vector<Setting> m_Settings;
		float m_Pitch = 0.0f; // how far up all of them look, in degrees
		std::string m_Speech; // what each says in its own voice
		bool m_IsBlinking = false;
		bool m_IsFiring = false;
		bool m_IsDeadly = false;
		float m_Overkill = 1.0f; // health beyond the last
		bool m_IsHeadShot = false;
		DestructionDefs::DamageType m_Damage = DestructionDefs::DamageType::ShotSmall;

		static void Describe(engine::RecordDescription<Act>& outRecord);
	};

	void HandleCreated() override;
	void HandleStarted() override;

	// Nobody looks before the moment of the picture.
	void BeginPicture(std::size_t inAct, float inMoment);
	void EndPicture(std::size_t inAct);

	static void Describe(engine::TypeDescription& outType);

private:
	void AddViews(std::size_t inAct);
	engine::Vector3 PlaceOf(std::size_t inPlace) const;
	void Dress(const Person& inPerson, std::size_t inPlace);
	engine::Task ShowWeapon(engine::Ref<engine::SceneObject> inWeapon);
	engine::Task ShowActs();
	// They begin at rest.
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

	engine::Template m_Player; // has a loader for what others see of him
	std::vector<Person> m_People;
	std::vector<Act> m_Acts;
	float m_Gap = 1.2f;  // metres
	float m_Turn = 0.0f; // of each, in degrees
	int m_PerRow = 100;
	engine::Vector3 m_NextRow; // from one row to the next
	std::vector<engine::Ref<engine::Camera>> m_Eyes;
	engine::Ref<engine::SceneObject> m_Views;
	engine::Ref<engine::Label> m_Title;
	std::vector<engine::Ref<engine::SceneObject>> m_Bots; // of the scene: they do what needs no clip, and die as well
	std::vector<engine::Ref<engine::SceneObject>> m_Players;
	std::vector<engine::Ref<ShooterComponent3PV>> m_Weapons; // in their hands
	engine::TaskHandle m_Show;
};

// The picture of one act, among the views of its scene.
class ActView final : public engine::Component
{
public:
	engine::Ref<CharacterPreview> m_Preview;
	std::size_t m_Act = 0;
	float m_Moment = 0.0f;

	void HandleEnabled() override { m_Preview->BeginPicture(m_Act, m_Moment); }
	void HandleDisabled() override;
};
