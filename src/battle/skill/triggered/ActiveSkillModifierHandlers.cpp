#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/skill/HeroSkillKinds.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroActiveSkill.h"

namespace {

/// The hero's data grants the active skill; this makes the running hero take it over, and give it up again.
class HeroSkillApplyActiveSkillAdd : public HeroSkillApplyHandler {
public:
  void Apply(Handle<GoCharacterHero> hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    Refresh();
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    Refresh();
  }
  int32_t CompareValue() const override { return Data()->SkillValue(); }

private:
  void Refresh() {
    for (auto& skill : DataHero()->ActiveSkills()) skill->SetLinkHero(Handle<ISkillOwner>(_hero));
    if (_hero->MyTeam() != E_Team::Player) return;
    _hero->UpdateActiveSkills();
    if (auto& row = BattleManager::Instance()->ActiveSkills()) row->UpdateViews();
  }
};

}  // namespace

void AddActiveSkillModifierHandlers(HeroSkillKinds& kinds) {
  kinds.Add<HeroSkillApplyActiveSkillAdd>(E_HeroSkillType::ActiveSkillAdd);
}
