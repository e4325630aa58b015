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
class Label;
template <class Record>
class RecordDescription;
} // namespace engine

// Dresses people by the game's own loaders and lets all of them do one thing after the other, to be looked at.
class PeopleParade final : public engine::Component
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
		std::vector<Setting> m_Settings;
		float m_Pitch = 0.0f; // how far up all of them look, in degrees
		std::string m_Speech; // what each says in its own voice
		bool m_IsDeadly = false;
		float m_Overkill = 1.0f; // health beyond the last
		bool m_IsHeadShot = false;
		DestructionDefs::DamageType m_Damage = DestructionDefs::DamageType::ShotSmall;

		static void Describe(engine::RecordDescription<Act>& outRecord);
	};

	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void Dress(const Person& inPerson, std::size_t inPlace);
	engine::Task ShowActs();
	void Show(const Act& inAct);
	static void SetAnimator(engine::Animator& outAnimator, const Act& inAct);
	void Speak(std::size_t inPlace, const std::string& inLine);
	static void Kill(engine::SceneObject& outPerson, const Act& inAct);
	void Revive();

	engine::Template m_Player; // has a loader for what others see of him
	std::vector<Person> m_People;
	std::vector<Act> m_Acts;
	float m_Gap = 1.2f; // metres
	engine::Ref<engine::Label> m_Title;
	std::vector<engine::Ref<engine::SceneObject>> m_Bots; // of the scene: they do what needs no clip, and die as well
	std::vector<engine::Ref<engine::SceneObject>> m_Players;
	std::vector<engine::Ref<engine::SceneObject>> m_ShownWeapons; // of those who have no mask to wait for
};
