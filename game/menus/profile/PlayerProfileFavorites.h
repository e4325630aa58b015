#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/defs/characters/ClassBuild.h"

#include <vector>

namespace engine
{
class Label;
class RawImage;
} // namespace engine

// The player's most used equipment on one side: six images with levels.
class PlayerProfileFavoriteSelection final : public engine::Component
{
public:
	void SetPlayer(const ClassBuild& inBuild);

	void HandleCreated() override { Init(); }
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void Init();
	engine::Task LoadImages(ClassBuild inBuild);

	engine::Ref<engine::RawImage> m_CharacterImage;
	engine::Ref<engine::RawImage> m_PrimaryImage;
	engine::Ref<engine::RawImage> m_SecondaryImage;
	engine::Ref<engine::RawImage> m_ArmorImage;
	engine::Ref<engine::RawImage> m_ThrowableImage;
	engine::Ref<engine::RawImage> m_AbilitImage;
	engine::Ref<engine::Label> m_CharacterLevel;
	engine::Ref<engine::Label> m_PrimaryLevel;
	engine::Ref<engine::Label> m_SecondaryLevel;
	engine::Ref<engine::Label> m_ArmorLevel;
	engine::Ref<engine::Label> m_ThrowableLevel;
	engine::Ref<engine::Label> m_AbilitLevel;
	std::vector<SpriteLoader::RequestHolder> m_RequestHolders;
	bool m_Init = false;
};

// The favourites of both sides. Shown as soon as the statistics are loaded.
class PlayerProfileFavorites final : public engine::Component
{
public:
	void HandleEnabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task SetUpFavorites();

	engine::Ref<PlayerProfileFavoriteSelection> m_FavoriteHeisterEquip;
	engine::Ref<PlayerProfileFavoriteSelection> m_FavoriteCopEquip;
};
