#include "game/characters/ragdoll/RagdollHeadData.h"

#include <utility>

namespace
{
constexpr std::pair<std::string_view, RagdollHeadData::RagdollHeadDataValue> HEAD_DATA[] = {
    {"Swat_1", {1.4f, -0.01f}},
    {"Suit_1", {1.4f, -0.02f}},
};
} // namespace

std::optional<RagdollHeadData::RagdollHeadDataValue> RagdollHeadData::GetRagDollData(std::string_view inName)
{
	for (const auto& [name, value] : HEAD_DATA)
	{
		if (inName.starts_with(name))
		{
			return value;
		}
	}
	return std::nullopt;
}

float RagdollHeadData::GetHeadSize(std::string_view inName)
{
	const std::optional<RagdollHeadDataValue> value = GetRagDollData(inName);
	return value ? value->m_Size : m_BaseSizeModifier;
}

float RagdollHeadData::GetHeadPosition(std::string_view inName)
{
	const std::optional<RagdollHeadDataValue> value = GetRagDollData(inName);
	return value ? value->m_Movement : m_BaseHeadMovement;
}
