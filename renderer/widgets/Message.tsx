import { Dialog } from './Dialog.tsx';

interface Props {
  readonly text: string;
  readonly button: string;
  readonly onClose: () => void;
}

/** A dialog that only has something to say. */
export const Message = ({ text, button, onClose }: Props) => (
  <Dialog label={text} onDismiss={onClose}>
    <p className="lines">{text}</p>
    <footer>
      <button type="button" className="primary" onClick={onClose}>
        {button}
      </button>
    </footer>
  </Dialog>
);
