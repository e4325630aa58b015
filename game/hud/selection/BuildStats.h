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

// Names and numbers of a build (loadout), for all cards and panels of the character selection.
namespace BuildStats
{

// Names of the enumerators, such as "Rigby" and "M16".
struct Names
{
	std::string Character;
	std::string Mask;
	std::string Throwable;
	std::string Armor;
	std::string Primary;
	std::string Secondary;
	std::string Ability;
	std::string PassiveSkill; // of the character
};
Names NamesOf(const ClassBuild& inBuild);

// Returns the card of the character, or nullptr without data from the backend.
std::shared_ptr<const TokenData> TokenOf(const ClassBuild& inBuild);

bool IsPolice(const ClassBuild& inBuild);
const engine::Color& SideColor(const ClassBuild& inBuild);
std::string CharacterName(const ClassBuild& inBuild); // in upper case
std::string CharacterCaption(const ClassBuild& inBuild);

float GetHealth(const ClassBuild& inBuild);
float GetArmor(const ClassBuild& inBuild);
int GetDps(const ClassBuild& inBuild);

// The labels may be null.
void SetText(const engine::Ref<engine::Label>& outLabel, std::string inText);
// Shows the player's name in the colour of the build's side.
void SetName(const engine::Ref<engine::Label>& outLabel, const std::string& inName, const ClassBuild& inBuild);
void SetStats(const ClassBuild& inBuild, const engine::Ref<engine::Label>& outHealth,
              const engine::Ref<engine::Label>& outArmor, const engine::Ref<engine::Label>& outDps);

void SetLevels(const ClassBuild& inBuild, const engine::Ref<engine::Label>& outPrimary,
               const engine::Ref<engine::Label>& outSecondary, const engine::Ref<engine::Label>& outArmor,
               const engine::Ref<engine::Label>& outThrowable, const engine::Ref<engine::Label>& outAbility);

// An image on a card, and the request that keeps its texture loaded.
struct Icon
{
	engine::Ref<engine::RawImage> Image;
	SpriteLoader::RequestHolder Holder;
	SpriteLoader::ItemType Type{};
	std::string Item;
};
// Load one icon, or several one after the other.
engine::Task LoadIcon(Icon inIcon);
engine::Task LoadIcons(std::vector<Icon> inIcons);
void Release(std::vector<SpriteLoader::RequestHolder>& outHolders);

} // namespace BuildStats
