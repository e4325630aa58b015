#include "game/menus/profile/PlayerProfileFavorites.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/backend/player/ProfileStatistics.h"
#include "game/defs/weapons/WeaponID.h"

namespace
{

const engine::Registration<PlayerProfileFavorites> PLAYER_PROFILE_FAVORITES("PlayerProfileFavorites");
const engine::Registration<PlayerProfileFavoriteSelection> PLAYER_PROFILE_FAVORITE("PlayerProfileFavoriteSelection");

constexpr std::size_t PICTURES = 6;
constexpr int PRIORITY = 1500;

} // namespace

// --- One side ---

void PlayerProfileFavoriteSelection::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_CharacterImage", &PlayerProfileFavoriteSelection::m_CharacterImage);
	outType.Field("m_PrimaryImage", &PlayerProfileFavoriteSelection::m_PrimaryImage);
	outType.Field("m_SecondaryImage", &PlayerProfileFavoriteSelection::m_SecondaryImage);
	outType.Field("m_ArmorImage", &PlayerProfileFavoriteSelection::m_ArmorImage);
	outType.Field("m_ThrowableImage", &PlayerProfileFavoriteSelection::m_ThrowableImage);
	outType.Field("m_AbilitImage", &PlayerProfileFavoriteSelection::m_AbilitImage);
	outType.Field("m_CharacterLevel", &PlayerProfileFavoriteSelection::m_CharacterLevel);
	outType.Field("m_PrimaryLevel", &PlayerProfileFavoriteSelection::m_PrimaryLevel);
	outType.Field("m_SecondaryLevel", &PlayerProfileFavoriteSelection::m_SecondaryLevel);
	outType.Field("m_ArmorLevel", &PlayerProfileFavoriteSelection::m_ArmorLevel);
	outType.Field("m_ThrowableLevel", &PlayerProfileFavoriteSelection::m_ThrowableLevel);
	outType.Field("m_AbilitLevel", &PlayerProfileFavoriteSelection::m_AbilitLevel);
}

void PlayerProfileFavoriteSelection::Init()
{
	if (!std::exchange(m_Init, true))
	{
		m_RequestHolders.clear();
		m_RequestHolders.resize(PICTURES);
	}
}

void PlayerProfileFavoriteSelection::HandleDestroyed()
{
	for (SpriteLoader::RequestHolder& holder : m_RequestHolders)
	{
		holder.CleanUpAndAssign(nullptr);
	}
}

void PlayerProfileFavoriteSelection::SetPlayer(const ClassBuild& inBuild)
{
	m_CharacterLevel->SetText(std::to_string(inBuild.CharacterLevel()));
	m_PrimaryLevel->SetText(std::to_string(inBuild.PrimaryLevel()));
	m_SecondaryLevel->SetText(std::to_string(inBuild.SecondaryLevel()));
	m_ArmorLevel->SetText(std::to_string(inBuild.ArmorLevel()));
	m_ThrowableLevel->SetText(std::to_string(inBuild.ThrowableLevel()));
	m_AbilitLevel->SetText(std::to_string(inBuild.AbilityLevel()));
	StartTask(LoadImages(inBuild));
}

engine::Task PlayerProfileFavoriteSelection::LoadImages(ClassBuild inBuild)
{
	using SpriteLoader::ItemType;
	Init();
	struct Picture
	{
		engine::Ref<engine::RawImage> Image;
		ItemType Type;
		std::string_view Item;
	};
	const Picture pictures[] = {
	    {m_CharacterImage, ItemType::Character, engine::EnumName(inBuild.PlayerCharacter)},
	    {m_PrimaryImage, ItemType::PrimaryWeapon, engine::EnumName(inBuild.PrimaryID)},
	    {m_SecondaryImage, ItemType::SecondaryWeapon, engine::EnumName(inBuild.SecondaryID)},
	    {m_ArmorImage, ItemType::Armor, engine::EnumName(inBuild.ArmorID)},
	    {m_ThrowableImage, ItemType::Throwable, engine::EnumName(inBuild.ThrowableID)},
	    {m_AbilitImage, ItemType::Ability, engine::EnumName(inBuild.AbilityType)},
	};
	std::size_t index = 0;
	for (const Picture& picture : pictures)
	{
		co_await SpriteLoader::LoadItem(picture.Image, picture.Type, std::string(picture.Item),
		                                m_RequestHolders[index++], PRIORITY);
	}
}

// --- Both sides ---

void PlayerProfileFavorites::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_FavoriteHeisterEquip", &PlayerProfileFavorites::m_FavoriteHeisterEquip);
	outType.Field("m_FavoriteCopEquip", &PlayerProfileFavorites::m_FavoriteCopEquip);
}

void PlayerProfileFavorites::HandleEnabled()
{
	StartTask(SetUpFavorites());
}

engine::Task PlayerProfileFavorites::SetUpFavorites()
{
	const ProfileStatistics& stats = ProfileStatistics::Current();
	engine::Until isLoaded([&stats] { return stats.m_AreLoaded; });
	co_await isLoaded;
	if (stats.m_FavoriteHeisterEquip)
	{
		m_FavoriteHeisterEquip->SetPlayer(*stats.m_FavoriteHeisterEquip);
	}
	if (stats.m_FavoriteCopEquip)
	{
		m_FavoriteCopEquip->SetPlayer(*stats.m_FavoriteCopEquip);
	}
}
