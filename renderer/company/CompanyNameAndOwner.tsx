/** Shows a company as "Name #TAG (owner)", or only the owner's name if the company has no name. */
import { sanitiseName } from '../../rules/sanitiseName.ts';

type Name = string | null | undefined;

const resolveCompanyDisplay = (companyName: Name, companyTag: Name, nickname: Name) => {
  const hasCompanyName = Boolean(companyName);
  return {
    hasCompanyName,
    companyName: companyName || '',
    hasTag: hasCompanyName && Boolean(companyTag),
    tag: (hasCompanyName && companyTag) || '',
    hasNicknameSuffix: hasCompanyName && Boolean(nickname),
    nickname,
  };
};

interface Props {
  readonly companyName?: Name;
  readonly companyTag?: Name;
  readonly nickname?: Name;
}

export const CompanyDisplay = (props: Props) => {
  const { hasCompanyName, companyName, hasTag, tag, hasNicknameSuffix, nickname } = resolveCompanyDisplay(
    sanitiseName(props.companyName),
    sanitiseName(props.companyTag),
    sanitiseName(props.nickname),
  );
  if (!hasCompanyName) return nickname;
  return (
    <>
      {companyName}
      {hasTag && <span className="company-tag">#{tag}</span>}
      {hasNicknameSuffix && ` (${nickname})`}
    </>
  );
};
