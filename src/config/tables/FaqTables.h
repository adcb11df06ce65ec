#pragma once
// Questions and answers of the help screens.

#include "config/tables/Table.h"

namespace Faq {

struct Faq : TableBase {
  int Id = 0;
  ListColumn<int> AndroidQuestionList;  // entries listed below this one
  ListColumn<int> IosQuestionList;
  std::string Question;  // I18n key
  std::string Answer;    // I18n key
  int YN = 0;
  int Successor = 0;  // the entry that follows when the server has answered; 0: none
  int SuccessorY = 0;
  int SuccessorN = 0;
  std::string MessageFlag;
  FIELDS(Faq, Id, AndroidQuestionList, IosQuestionList, Question, Answer, YN, Successor, SuccessorY, SuccessorN,
         MessageFlag)
};

struct I18n : TableBase {
  int Id = 0;
  std::string Key;
  std::string Zh;
  std::string En;
  std::string De;
  std::string Fr;
  std::string Kr;
  std::string Jp;
  std::string Zht;
  std::string Pt;
  std::string Es;
  std::string Ru;
  std::string It;
  std::string Nl;
  std::string Tr;
  std::string Ind;
  std::string Th;
  std::string Vi;
  FIELDS(I18n, Id, Key, Zh, En, De, Fr, Kr, Jp, Zht, Pt, Es, Ru, It, Nl, Tr, Ind, Th, Vi)
};

}  // namespace Faq
