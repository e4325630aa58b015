#pragma once

#include "engine/core/Task.h"
#include "game/assets/loading/SpriteLoader.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{
class Label;
class RawImage;
struct Color;
} // namespace engine
struct ClassBuild;
struct TokenData;

// What every card and panel says of a build while characters are chosen.
namespace BuildStats
{

// As the ids are written: "Rigby", "M16".
struct Names
{
	std::string Character;
	std::string Mask;
	std::string Throwable;
	std::string Armor;
	std::string Primary;
	std::string Secondary;
	std::string Ability;
	std::string PassiveSkill; // the character's
};
Names NamesOf(const ClassBuild& inBuild);

// The character's card; none where nobody has accounts.
std::shared_ptr<const TokenData> TokenOf(const ClassBuild& inBuild);

bool IsPolice(const ClassBuild& inBuild);
// Of the build's side.
const engine::Color& SideColor(const ClassBuild& inBuild);
std::string CharacterName(const ClassBuild& inBuild); // in capitals

float GetHealth(const ClassBuild& inBuild);
float GetArmor(const ClassBuild& inBuild);
int GetDps(const ClassBuild& inBuild);

// A field may be missing.
void SetText(const engine::Ref<engine::Label>& outLabel, std::string inText);
void SetStats(const ClassBuild& inBuild, const engine::Ref<engine::Label>& outHealth,
              const engine::Ref<engine::Label>& outArmor, const engine::Ref<engine::Label>& outDps);

void SetLevels(const ClassBuild& inBuild, const engine::Ref<engine::Label>& outPrimary,
               const engine::Ref<engine::Label>& outSecondary, const engine::Ref<engine::Label>& outArmor,
               const engine::Ref<engine::Label>& outThrowable, const engine::Ref<engine::Label>& outAbility);

// A picture that a card shows, with who keeps it.
struct Icon
{
	engine::Ref<engine::RawImage> Image;
	SpriteLoader::RequestHolder Holder;
	SpriteLoader::ItemType Type{};
	std::string Item;
};
// All at once, or each after the one before.
engine::Task LoadIcon(Icon inIcon);
engine::Task LoadIcons(std::vector<Icon> inIcons);
void Release(std::vector<SpriteLoader::RequestHolder>& outHolders);

} // namespace BuildStats
