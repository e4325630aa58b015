#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{
struct AnimationClips;
}

// Adds pictures of clips to the views of a scene that is made to be looked at: a row for each clip, in eight moments
// from its beginning on the left to its end.
class ClipPreview final : public engine::Component
{
public:
	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<std::string> m_Clips;    // files of clips
	std::vector<std::string> m_Additive; // those among them that go on top of a stance
	engine::Template m_Body;             // has a clip player
};

// One of these pictures. Its bodies exist only while it is looked at.
class ClipView final : public engine::Component
{
public:
	std::shared_ptr<engine::AnimationClips> m_Clips;
	engine::Template m_Body;
	std::size_t m_First = 0;
	bool m_IsAdditive = false;

	static constexpr std::size_t ROWS = 3;

	void HandleEnabled() override;
};
