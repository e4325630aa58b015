#pragma once

#include <span>
#include <string_view>

namespace engine
{

enum class ShaderBlend
{
	None,
	Alpha,
	Additive,
	Multiply
};

// Properties of a shader, apart from its GPU program.
struct ShaderTraits
{
	std::string_view Name;
	std::string_view RenderType; // default value of the tag "RenderType"
	int Queue;
	ShaderBlend Blend;
	bool IsLit;
	bool IsTwoSided;
};

class ShaderTable
{
public:
	static std::span<const ShaderTraits> All();
	// Returns "Lit" for unknown names and logs each of them once.
	static const ShaderTraits& Find(std::string_view inName);
};

} // namespace engine
