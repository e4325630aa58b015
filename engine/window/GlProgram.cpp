#include "engine/window/GlProgram.h"

#include "engine/core/Log.h"
#include "engine/window/GlObject.h"
#include "engine/window/RenderState.h"
#include "engine/window/ShaderSource.h"

#include <array>

namespace engine
{

namespace
{

// OpenGL has separate functions for shaders and programs.
void LogProblem(GLuint inName, GLenum inStep, PFNGLGETSHADERIVPROC inAsk, PFNGLGETSHADERINFOLOGPROC inRead,
                const std::string& inWords)
{
	GLint isFine = 0;
	inAsk(inName, inStep, &isFine);
	if (isFine == 0)
	{
		std::array<char, 1024> problem{};
		inRead(inName, problem.size(), nullptr, problem.data());
		Log::Error(inWords + problem.data());
	}
}

GLuint Compile(GLenum inStage, const std::string& inDefines, std::string_view inText)
{
	const GLuint shader = glCreateShader(inStage);
	const std::array<std::string_view, 4> parts = {ShaderSource::VERSION, inDefines, ShaderSource::HEAD, inText};
	std::array<const char*, parts.size()> texts{};
	std::array<GLint, parts.size()> lengths{};
	for (std::size_t i = 0; i < parts.size(); ++i)
	{
		texts[i] = parts[i].data();
		lengths[i] = static_cast<GLint>(parts[i].size());
	}
	glShaderSource(shader, static_cast<GLsizei>(parts.size()), texts.data(), lengths.data());
	glCompileShader(shader);
	LogProblem(shader, GL_COMPILE_STATUS, glGetShaderiv, glGetShaderInfoLog, "Shader compilation failed: ");
	return shader;
}

} // namespace

GlProgram::GlProgram(std::string_view inVertex, std::string_view inFragment, const std::string& inDefines)
    : m_Name(glCreateProgram())
{
	const std::array shaders = {Compile(GL_VERTEX_SHADER, inDefines, inVertex),
	                            Compile(GL_FRAGMENT_SHADER, inDefines, inFragment)};
	for (const GLuint shader : shaders)
	{
		glAttachShader(m_Name, shader);
	}
	glLinkProgram(m_Name);
	LogProblem(m_Name, GL_LINK_STATUS, glGetProgramiv, glGetProgramInfoLog, "Shader linking failed: ");
	for (const GLuint shader : shaders)
	{
		// Otherwise the driver keeps the data of the compilation, a megabyte per program.
		glDetachShader(m_Name, shader);
		glDeleteShader(shader);
	}
	Use();
	glUniform1i(Uniform("u_MainTexture"), MAIN_TEXTURE_UNIT);
	glUniform1i(Uniform("u_CutoffTexture"), CUTOFF_TEXTURE_UNIT);
	glUniform1i(Uniform("u_ShadowMap"), SHADOW_TEXTURE_UNIT);
	glUniform1i(Uniform("u_SecondTexture"), SECOND_TEXTURE_UNIT);
	for (GLint i = 0; i < static_cast<GLint>(RenderState::MAX_LIGHTMAPS); ++i)
	{
		glUniform1i(Uniform(("u_Lightmap" + std::to_string(i)).c_str()), LIGHTMAP_TEXTURE_UNIT + i);
	}
	glUniform1i(Uniform("u_Panoramas"), PANORAMAS_TEXTURE_UNIT);
	const auto bind = [this](const char* inBlock, GLuint inPlace) {
		const GLuint index = glGetUniformBlockIndex(m_Name, inBlock);
		if (index != GL_INVALID_INDEX)
		{
			glUniformBlockBinding(m_Name, index, inPlace);
		}
	};
	bind("View", VIEW_BLOCK);
	bind("Bones", BONES_BLOCK);
}

GlProgram::~GlProgram()
{
	if (CurrentContext() != 0)
	{
		glDeleteProgram(m_Name);
	}
}

} // namespace engine
