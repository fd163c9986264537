#pragma once

// The one picture that a texture and its twins show, on whatever surfaces. It is what renderers upload, once
// for all of them. A change reaches it in two steps, as values reach the renderer: it is told with the first
// copy, and waits for the upload as soon as a twin that is drawn follows. Any thread; its lock is held
// neither while pixels are copied or uploaded nor while a buffer ends.

#include "core/runtime/fast_mutex.h"
#include "scene_model/textures/texture_property.h"

#include <optional>
#include <utility>

namespace Mirath::EngineModel {

// What has changed in a texture since its picture, or its twins, were told. Each kind adds its pixels and
// `add(newer)`, which leaves in `newer` what it replaces.
struct TextureChanges {
    std::optional<TextureProperty::Sampler> sampler; // of every change
};

// Of the kinds that take patches.
struct PatchedTextureChanges : TextureChanges {
    // Returns the patches that the newer ones cover: nobody would see them.
    std::vector<Texture2DProperty::Patch> addPatches(const std::vector<Texture2DProperty::Patch>& newer);

    std::vector<Texture2DProperty::Patch> patches;
};

template <typename Texture>
class TexturePicture final : public Texture {
public:
    using Changes = typename Texture::Changes;

    explicit TexturePicture(const Texture& first) : Texture(first, typename Texture::Sharing()) {}

    [[nodiscard]] TextureProperty& getPicture() override { return *this; }
    void invalidateCache() override { TextureProperty::invalidateCache(); }

    void tell(Changes& news) {
        if (!news.sampler)
            return;
        Changes taken = std::exchange(news, {});
        const Runtime::LockGuard lock(mutex);
        told.add(taken);
    }

    void show() {
        Changes taken; // ends after the lock
        const Runtime::LockGuard lock(mutex);
        if (!told.sampler)
            return;
        taken = std::exchange(told, {});
        waiting.add(taken);
        invalidateCache(); // or another surface finds nothing new meanwhile, and draws what was there before
    }

    // What an upload that failed has left stays, unless there is something newer.
    void takeChanges() override {
        Changes taken;
        {
            const Runtime::LockGuard lock(mutex);
            if (!waiting.sampler)
                return;
            taken = std::exchange(waiting, {});
        }
        this->follow(taken);
    }

    template <typename Edit>
    void editWaiting(const Edit& change) {
        const Runtime::LockGuard lock(mutex);
        change(waiting);
    }

private:
    Runtime::FastMutex mutex; // guards the rest
    Changes told;
    Changes waiting;
};

// A texture that shares its picture with its twins. `Texture` is the kind that derives from this, `Base` what
// the kind would derive from otherwise.
template <typename Base, typename Texture, typename ChangesOfKind>
class PicturedTexture : public Base {
public:
    using Changes = ChangesOfKind;
    // Selects a constructor that copies the values and takes no pixels over.
    struct Sharing {};

    [[nodiscard]] const SmartPtr<Cache>& getCache() const override {
        return picture ? picture->getCache() : Base::getCache();
    }
    void setCache(const SmartPtr<Cache>& next) override {
        if (TextureProperty& owner = getPicture(); &owner != this)
            owner.setCache(next);
        else
            Base::setCache(next);
    }
    // Every new value comes by here.
    void invalidateCache() override {
        edit([this](Changes& changes) { changes.sampler = this->getSampler(); });
        if (isDrawn())
            picture->invalidateCache();
    }
    [[nodiscard]] TextureProperty& getPicture() override { return *obtainPicture(); }

protected:
    using Base::Base;
    // Takes what is new over from the source.
    PicturedTexture(const PicturedTexture& source) : Base(source), news(source.takeNews()) {}
    PicturedTexture(const PicturedTexture& source, Sharing) : Base(source) {}

    // Calls `change` with what nobody has taken yet. Buffers must not end in it.
    template <typename Edit>
    void edit(const Edit& change) const {
        if (isDrawn())
            picture->editWaiting(change);
        else
            change(news);
    }
    [[nodiscard]] Changes takeNews() const {
        Changes taken;
        edit([&taken](Changes& changes) { std::swap(taken, changes); });
        return taken;
    }

    // The end of `makeTwin`.
    [[nodiscard]] SmartPtr<Property> share(const SmartPtr<Texture>& twin) const {
        twin->picture = obtainPicture();
        picture->tell(news);
        picture->show();
        return twin;
    }

    [[nodiscard]] bool sharesPictureWith(const Texture& other) const {
        return picture && picture == other.picture;
    }

    // The end of `copyTo`: the target has all values that it answers with.
    void copyPictureTo(Texture& target) const {
        target.takeSampler(this->getSampler());
        if (sharesPictureWith(target)) {
            picture->tell(target.news);
            picture->tell(news);
            if (!target.hasTwin())
                picture->show();
            return target.notifyListeners();
        }
        if (&target != this) {
            Changes taken = takeNews();
            target.edit([&taken](Changes& changes) { changes.add(taken); });
        }
        target.valueChanged();
    }

    mutable Changes news; // a copy takes them over, although its source is const

private:
    // What has twins only collects changes for them.
    [[nodiscard]] bool isDrawn() const { return picture && !this->hasTwin(); }

    [[nodiscard]] const SmartPtr<TexturePicture<Texture>>& obtainPicture() const {
        if (!picture) {
            const SmartPtr<TexturePicture<Texture>> made(
                new TexturePicture<Texture>(static_cast<const Texture&>(*this)));
            made->tell(news);
            made->show();
            picture = made;
        }
        return picture;
    }

    mutable SmartPtr<TexturePicture<Texture>> picture; // from the first twin or cache on
};

} // namespace Mirath::EngineModel
