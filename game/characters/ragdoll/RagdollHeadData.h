#pragma once

#include <optional>
#include <string_view>

// Head size and offset of some models, by the beginning of their names.
namespace RagdollHeadData
{

inline constexpr float m_BaseSizeModifier = 1.6f;
inline constexpr float m_BaseHeadMovement = -0.05f;

struct RagdollHeadDataValue
{
	float m_Size;
	float m_Movement;
};

std::optional<RagdollHeadDataValue> GetRagDollData(std::string_view inName);
float GetHeadSize(std::string_view inName);
float GetHeadPosition(std::string_view inName);

} // namespace RagdollHeadData
