#pragma once

#include "base/Weak.h"

#include <memory>

namespace client {

class IBtnBehaviour;
class TeamBuilder;
class WindowButton;

// Gives the builder's two buttons their meaning, which depends on what it was opened for.
class BaseBtnController : public Target {
public:
    static std::unique_ptr<BaseBtnController> Create(TeamBuilder& builder, WindowButton& first, WindowButton& second);
    ~BaseBtnController() override;

    void UpdateBtnState();
    void Clear();  // The buttons do nothing any more, and no countdown runs.

private:
    BaseBtnController();
    std::unique_ptr<IBtnBehaviour> _firstBtnBhvr, _secondBtnBhvr;
};

}  // namespace client
