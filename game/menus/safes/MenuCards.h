#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"

#include <array>

namespace engine
{
class Animator;
class ParticleSystem;
} // namespace engine

// A card that lies face down in the scene until it is turned.
class MenuCard final : public engine::Component
{
public:
	engine::Event<> OnRotated; // two seconds after the turn has begun

	void RotateCard();
	void Play(const char* inTrigger);

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task RaiseRotated();

	engine::Ref<engine::Animator> m_Animator;
	engine::Ref<engine::ParticleSystem> m_ParticleSystem;
};

// Four such cards, which come out of a safe one after the other.
class MenuCardsHolder final : public engine::Component
{
public:
	void ShowCards();
	void OnExitClicked();

	engine::Task ShowCardsInternal();
	engine::Task ScaleCards();

	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	engine::Task RotateCards();
	engine::Task HideCards();

private:
	using Order = std::array<std::size_t, 4>;

	engine::Task PlayInTurn(const char* inTrigger, Order inOrder, double inSecondsBetween);
	void HandleCardRotated();

	std::array<engine::Ref<MenuCard>, 4> m_MenuCards;
	engine::Ref<engine::SceneObject> m_Canvas; // shown once all have been turned
	int m_CardsClicked = 0;
};
