#pragma once

#include <epoxy/gl.h>

#include <initializer_list>
#include <string>
#include <string_view>

namespace engine
{

// Texture units and uniform blocks, which are the same in all shaders, so that switching shaders binds nothing.
enum TextureUnit
{
	MAIN_TEXTURE_UNIT,
	CUTOFF_TEXTURE_UNIT,
	SHADOW_TEXTURE_UNIT,
	SECOND_TEXTURE_UNIT,
	PANORAMAS_TEXTURE_UNIT,
	LIGHTMAP_TEXTURE_UNIT // last: more lightmaps may use the next units
};
enum UniformBlock
{
	VIEW_BLOCK,
	BONES_BLOCK
};

// Shader program: a vertex and a fragment shader with the same #defines.
class GlProgram
{
public:
	GlProgram(std::string_view inVertex, std::string_view inFragment, const std::string& inDefines = {});
	GlProgram(const GlProgram&) = delete;
	GlProgram& operator=(const GlProgram&) = delete;
	~GlProgram();

	void Use() const { glUseProgram(m_Name); }
	// Returns -1 if the shader does not use the uniform; writing to that has no effect.
	GLint Uniform(const char* inName) const { return glGetUniformLocation(m_Name, inName); }

private:
	GLuint m_Name;
};

} // namespace engine
