/*
 * Plays the animation of every character's place forwards for the loadouts and backwards for the
 * main menu; a flag makes a repeated request do nothing, so the animation does not restart.
 */
#include "unused/menus/loadouts/turntable/CharacterPositioning.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "unused/menus/loadouts/turntable/SceneRotator.h"

namespace
{

const engine::Registration<CharacterPositioning> CHARACTER_POSITIONING_REGISTRATION("CharacterPositioning");

} // namespace

void CharacterPositioning::Describe(engine::TypeDescription& outType)
{
	outType.Operation("LoadoutPosition", &CharacterPositioning::LoadoutPosition);
	outType.Operation("MainMenuPosition", &CharacterPositioning::MainMenuPosition);
}

void CharacterPositioning::LoadoutPosition()
{
	if (m_IsMainMenu)
	{
		m_IsMainMenu = false;
		// Looked up at each switch, so no list of places has to be kept up to date.
		for (CharacterPlace* place : engine::FindComponents<CharacterPlace>())
		{
			place->Play();
		}
	}
}

void CharacterPositioning::MainMenuPosition()
{
	if (!m_IsMainMenu)
	{
		m_IsMainMenu = true;
		for (CharacterPlace* place : engine::FindComponents<CharacterPlace>())
		{
			place->PlayReverse();
		}
	}
}
