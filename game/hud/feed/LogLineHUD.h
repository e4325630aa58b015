#pragma once

#include "engine/core/Component.h"

#include <string>

namespace engine
{
class Image;
class Label;
} // namespace engine
namespace WeaponDefs
{
enum class WeaponID : int;
}

class LogWeaponsHUD;

// Kill feed entry: killer, weapon and victim.
class LogLineHUD final : public engine::Component
{
public:
	void SetLine(const std::string& inKiller, const std::string& inVictim, WeaponDefs::WeaponID inWeapon);
	void Reset();

	static void Describe(engine::TypeDescription& outType);

private:
	// Reduces the font size of long names.
	void FitNames();

	engine::Ref<engine::Label> m_EnemyText;  // the killer
	engine::Ref<engine::Label> m_FriendText; // the victim
	engine::Ref<engine::Image> m_Back;
	engine::Ref<LogWeaponsHUD> m_LogWeaponsHud;
};
