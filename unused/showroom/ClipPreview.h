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

// Adds views of animation clips to a preview scene: one row per clip, with eight poses from its beginning on the left
// to its end.
class ClipPreview final : public engine::Component
{
public:
	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<std::string> m_Clips;    // files with animation clips
	std::vector<std::string> m_Additive; // those of m_Clips that are additive
	engine::Template m_Body;             // has a clip player
};

// A view of a ClipPreview, with one row per clip. Its bodies are created when it is enabled.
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
