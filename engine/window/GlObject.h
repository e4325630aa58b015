#pragma once

#include <epoxy/gl.h>

#include <utility>

namespace engine
{

// Counts the graphics contexts of this process; 0 while there is none. Textures and meshes may outlive a context, but
// what they had in it is gone.
int CurrentContext();
void SetCurrentContext(bool inIsAlive);
// Whether the processor draws, since there is no graphics card.
bool UsesSoftwareRenderer();

struct GlBufferKind
{
	static void Make(GLuint* outName) { glGenBuffers(1, outName); }
	static void Free(GLuint inName) { glDeleteBuffers(1, &inName); }
};
struct GlTextureKind
{
	static void Make(GLuint* outName) { glGenTextures(1, outName); }
	static void Free(GLuint inName) { glDeleteTextures(1, &inName); }
};
struct GlVertexArrayKind
{
	static void Make(GLuint* outName) { glGenVertexArrays(1, outName); }
	static void Free(GLuint inName) { glDeleteVertexArrays(1, &inName); }
};
struct GlFramebufferKind
{
	static void Make(GLuint* outName) { glGenFramebuffers(1, outName); }
	static void Free(GLuint inName) { glDeleteFramebuffers(1, &inName); }
};
struct GlRenderbufferKind
{
	static void Make(GLuint* outName) { glGenRenderbuffers(1, outName); }
	static void Free(GLuint inName) { glDeleteRenderbuffers(1, &inName); }
};

// Owns one object of the graphics context; made when it is first asked for.
template <class Kind>
class GlObject
{
public:
	GlObject() = default;
	GlObject(GlObject&& inOther) noexcept : m_Name(std::exchange(inOther.m_Name, 0)), m_Context(inOther.m_Context) {}
	GlObject& operator=(GlObject&& inOther) noexcept
	{
		std::swap(m_Name, inOther.m_Name);
		std::swap(m_Context, inOther.m_Context);
		return *this;
	}
	~GlObject()
	{
		if (m_Name != 0 && m_Context == CurrentContext())
		{
			Kind::Free(m_Name);
		}
	}

	GLuint Name() const
	{
		if (m_Name == 0)
		{
			Kind::Make(&m_Name);
			m_Context = CurrentContext();
		}
		return m_Name;
	}

private:
	mutable GLuint m_Name = 0;
	mutable int m_Context = 0;
};

using GlBuffer = GlObject<GlBufferKind>;
using GlTexture = GlObject<GlTextureKind>;
using GlVertexArray = GlObject<GlVertexArrayKind>;
// Whether programs had better look into a copy of what was drawn. The driver that draws in software waits for
// everything at each change of textures while one of them was ever drawn into, also long after.
bool NeedsCopies();
void CopyTexture(const GlTexture& inFrom, const GlTexture& inTo, int inWidth, int inHeight);

using GlFramebuffer = GlObject<GlFramebufferKind>;
using GlRenderbuffer = GlObject<GlRenderbufferKind>;

} // namespace engine
