#pragma once

// Objects that concern a whole scene, such as its lights. A surface is such a container, on the UI thread.

#include "core/system/listener.h"
#include "core/system/smart_ptr.h"

#include <vector>

namespace Mirath::UIEngine {

template <typename Object>
class GlobalSceneObjectsContainerNotification {
public:
    virtual void requestUpdate() = 0;

protected:
    ~GlobalSceneObjectsContainerNotification() = default;
};

template <typename Object>
class GlobalSceneObjectsContainer : public GlobalSceneObjectsContainerNotification<Object>,
                                    public System::Listener<Object*> {
public:
    void onNotify(Object* object) final { onSceneObjectsChanged(object); }

protected:
    virtual void onSceneObjectsChanged(Object* /*object*/) { this->requestUpdate(); }

    std::vector<System::SmartPtr<Object>> lights;
};

} // namespace Mirath::UIEngine
